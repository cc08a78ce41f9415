/*
 * Turns a group menu command into a confirmation and, once confirmed, deletes the group and
 * reloads the channel's room list. The event names the group by id alone; its name, type and rooms
 * are looked up here.
 */
import { channelRequests } from '../../channels/channel-requests'
import { ChannelServices } from '../../channels/channel-services'
import { useSubChannelGroupByID } from '../../channels/rooms/groups'
import { useChannelDialog } from '../../channels/useChannelDialog'
import { ConfirmDialog } from '../../components/ConfirmDialog/ConfirmDialog'
import { useService } from '../../services/service-look-up'

/** Asks before a group goes. Its rooms stay. */
export function DeleteGroupConfirm() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_GROUP_MENU' && typeof data === 'object' && data.type === 'DELETE_GROUP'
      ? data
      : undefined,
  )
  const channels = useService(ChannelServices)
  // Hooks have to run on each render, so the look-up below gets 0 for both ids while nothing is
  // asked.
  const { firstChannelId = 0, groupId = 0 } = request ?? {}
  const group = useSubChannelGroupByID(groupId, firstChannelId)
  // Also closes the question if the group is no longer found.
  if (!request || !group) return null

  async function remove({ name: groupName, type: groupType, sidList }: typeof group & object) {
    // Sent as JSON text, so rooms 7 and 8 become '[7,8]'.
    const secondChannelListReq = JSON.stringify(sidList)
    const place = { firstChannelId, groupId }
    await channelRequests.deleteGroup({ ...place, groupName, groupType, secondChannelListReq })
    // Waits for the deletion, since a list fetched earlier could still contain the group.
    channels.getLv2ChannelList(firstChannelId, true)
  }
  return (
    <ConfirmDialog
      title="删除确认"
      content={`你确定要删除 「${group.name}」 分组吗？ 分组下的子频道不会删除～`}
      okText="确定"
      isDangerous
      onOk={() => void remove(group)}
      onClose={close}
    />
  )
}
