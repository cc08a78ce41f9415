import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./SubChannelSettings')).SubChannelSettings)

/** What can be changed in a room that there is. */
export function SubChannelSettingModal() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_GROUP_MENU' &&
    typeof data === 'object' &&
    data.type === 'DIALOG_SET_SUB_CHANNEL'
      ? data
      : undefined,
  )
  return request && <Content key={request.subChannelID} {...request} onClose={close} />
}
