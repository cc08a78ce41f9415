import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useChannelDialog } from '../../channels/useChannelDialog'
import { ConfirmDialog } from '../../components/ConfirmDialog/ConfirmDialog'
import { useDeleteRoom } from './useDeleteRoom'

/** Asks before a room goes. */
export function DeleteSubChannelConfirm() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_GROUP_MENU' && typeof data === 'object' && data.type === 'DELETE_SUB_CHANNEL'
      ? data
      : undefined,
  )
  const { firstChannelId = 0, subChannelId = 0 } = request ?? {}
  const room = useSecondChannelInfoByID(subChannelId)
  const remove = useDeleteRoom(firstChannelId, subChannelId)
  if (!request || !room) return null
  return (
    <ConfirmDialog
      title="删除确认"
      content={` 您确定要删除「${room.secondChannelName}」吗?`}
      okText="确定"
      isDangerous
      onOk={() => void remove()}
      onClose={close}
    />
  )
}
