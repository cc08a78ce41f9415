import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(
  async () => (await import('./SubChannelAdminDialog')).SubChannelAdminDialog,
)

/** Who looks after a room. */
export function SubChannelAdminSettingModal() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_GROUP_MENU' &&
    typeof data === 'object' &&
    data.type === 'DIALOG_ADD_SUB_CHANNEL_USER'
      ? data
      : undefined,
  )
  return request && <Content key={request.identityGroupId} {...request} onClose={close} />
}
