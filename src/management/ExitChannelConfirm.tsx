import { ChannelServices } from '../channels/channel-services'
import { ask } from '../components/ConfirmDialog/modal-confirm'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { useService } from '../services/service-look-up'
import { sideBarDots } from '../side-bar/side-bar-dots'
import { getStore } from '../store/app-store'

/** Asks before the user leaves the open channel. */
export function ExitChannelConfirm() {
  const channelServices = useService(ChannelServices)
  useInteractEvents(({ type, data }) => {
    if (type === 'CLICK_CHANNEL_MENU' && data === 'EXIT_CHANNEL') leave()
  })

  async function leave() {
    const { firstChannelId } = getStore().getState().common.channel
    const answer = await ask({ title: '退出频道确认', content: '你确定退出频道吗？' })
    if (answer !== 'ok') return
    const { isOk, msg } = await channelServices.exitChannel(firstChannelId)
    sideBarDots.Point_200500J01009_Click_dot({
      _pinid: String(firstChannelId),
      _status: isOk ? '1' : `2#${msg || '网络异常'}`,
    })
  }

  return null
}
