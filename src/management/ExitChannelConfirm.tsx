import { ChannelServices } from '../channels/channel-services'
import { useChannelDialog } from '../channels/useChannelDialog'
import { ConfirmDialog } from '../components/ConfirmDialog/ConfirmDialog'
import { useService } from '../services/service-look-up'
import { sideBarDots } from '../side-bar/side-bar-dots'

/** Asks before the user leaves the open channel. */
export function ExitChannelConfirm() {
  const channels = useService(ChannelServices)
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_CHANNEL_MENU' && data === 'EXIT_CHANNEL' ? {} : undefined,
  )
  if (!request) return null

  async function leave(firstChannelId: number) {
    const { isOk, msg } = await channels.exitChannel(firstChannelId)
    sideBarDots.Point_200500J01009_Click_dot({
      _pinid: String(firstChannelId),
      _status: isOk ? '1' : `2#${msg || '网络异常'}`,
    })
  }
  return (
    <ConfirmDialog
      title="退出频道确认"
      content="你确定退出频道吗？"
      onOk={() => void leave(request.firstChannelId)}
      onClose={close}
    />
  )
}
