import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./ChannelManageDialog')).ChannelManageDialog)

/** Where the managers of a channel administer it. */
export function ChannelManage() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_CHANNEL_MENU' && data === 'CHANNEL_MANAGE' ? {} : undefined,
  )
  return request && <Content {...request} onClose={close} />
}
