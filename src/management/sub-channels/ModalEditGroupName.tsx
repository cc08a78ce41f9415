import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./GroupNameDialog')).GroupNameDialog)

/** Creates a group of rooms, or changes the one that its event names. */
export function ModalEditGroupName() {
  const [request, close] = useChannelDialog(({ type, data }) => {
    if (type !== 'CLICK_CHANNEL_MENU' && type !== 'CLICK_GROUP_MENU') return undefined
    if (data === 'CREATE_GROUP') return { groupId: undefined }
    const isChange = typeof data === 'object' && data.type === 'EDIT_GROUP_NAME'
    return isChange ? { groupId: data.groupId } : undefined
  })
  return request && <Content key={request.groupId} {...request} onClose={close} />
}
