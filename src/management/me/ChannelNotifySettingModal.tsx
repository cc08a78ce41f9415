import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(
  async () => (await import('./ChannelNotifySetting')).ChannelNotifySetting,
)

/** What the user is told of in the open channel. */
export function ChannelNotifySettingModal() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_CHANNEL_MENU' && data === 'SET_CHANNEL_NOTIFY' ? {} : undefined,
  )
  return request && <Content {...request} onClose={close} />
}
