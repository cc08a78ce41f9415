import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { getSingleInstance } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { signInDots } from '../../signin/sign-in-dots'

/** The settings close before the user leaves. */
export async function confirmSignOut(hide: () => void): Promise<void> {
  const place = { _com_chan: '2' }
  signInDots.Point_ExitLogin_Expose_Dot(place)
  const answer = await ask({
    title: '退出登录',
    content: '是否退出登录?',
    okText: '退出登录',
    cancelText: '取消',
  })
  const isSure = answer === 'ok'
  // First, while it is known who signs out.
  signInDots.Point_ExitLogin_Click_Dot({ ...place, _click_results: isSure ? '2' : '1' })
  if (!isSure) return
  hide()
  await getSingleInstance(LoginService).logout()
}
