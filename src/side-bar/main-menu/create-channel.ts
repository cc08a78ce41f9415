import { read } from '../../channels/channel-api'
import { multiUserSlice } from '../../channels/me/multi-user'
import { notify } from '../../components/ToastHost/notify'
import { appNavigate } from '../../services/navigation'
import { getSingleInstance } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { selectLoginUser } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { sleep } from '../../timing/sleep'

/** He may create a channel once his phone is bound, which the window asks for first. */
const NEEDS_PHONE = 21005

/** The window that has just closed gives way first. */
const AFTER_SIGN_IN = 200

/** Asks whether the user may create a channel, opens the window for it, and leads to the new one. */
export async function createChannel(): Promise<void> {
  const loginService = getSingleInstance(LoginService)
  if (!(await loginService.check())) {
    if (!(await loginService.showLogin())) return
    await sleep(AFTER_SIGN_IN)
  }
  const reply = await read<{ checkPass?: boolean }>('v3/first/preCheckApplyCreateChannel')
  const needBindPhone = reply?.error === NEEDS_PHONE
  if (!needBindPhone && !(reply?.error === 0 && reply.data?.checkPass)) {
    notify('info', reply?.msg || '网络异常，请稍后再试')
    return
  }

  const { dispatch, getState } = getStore()
  const { nickname } = selectLoginUser(getState())
  const created = await api.openCreateChannelDialog({ needBindPhone, nickname })
  if (!created) return
  const { firstChannelId, secondChannelId } = created
  if (firstChannelId) {
    const path = [firstChannelId, secondChannelId].filter(Boolean).join('/')
    appNavigate(`/channel/${path}`, { replace: true })
  }
  api.showMainWindow()
  notify('success', '频道创建成功')
  if (!firstChannelId) return
  dispatch(
    multiUserSlice.actions.updateGuideForNewChannel({
      uid: selectLoginUser(getState()).uid,
      firstChannelId: Number(firstChannelId),
      stepField: 'init',
      defaultSecondChannelId: Number(secondChannelId ?? 0),
    }),
  )
}
