import { useSubChannelGroupByID } from '../../channels/rooms/groups'
import type { MenuEntry } from '../../components/PopupMenu/MenuEntries'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { switchNotices } from './switch-notices'

/** What the user may do with a group. Rooms outside of all groups are none. */
export function useGroupEntries(firstChannelId: number, groupId: number): MenuEntry[] {
  const bus = useService(InteractServices)
  const group = useSubChannelGroupByID(groupId, firstChannelId)
  const { groupNameEdit, groupNotify, groupDelete } = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData,
  )
  const rooms = group?.sidList ?? []
  const noticeEntry = (label: string, isOn: boolean): MenuEntry => ({
    key: label,
    label,
    onClick: () => switchNotices(firstChannelId, rooms, isOn),
  })
  const entries: (MenuEntry & { isGranted: boolean })[] = [
    {
      key: 'change',
      label: '修改分组',
      isGranted: groupNameEdit,
      onClick: () => bus.emit('CLICK_GROUP_MENU', { type: 'EDIT_GROUP_NAME', groupId }),
    },
    {
      key: 'notify',
      label: '消息通知',
      isGranted: groupNotify && rooms.length > 0,
      entries: [noticeEntry('接收通知', true), noticeEntry('不接收通知', false)],
    },
    {
      key: 'delete',
      label: '删除分组',
      isDangerous: true,
      isGranted: groupDelete,
      onClick: () => bus.emit('CLICK_GROUP_MENU', { type: 'DELETE_GROUP', groupId }),
    },
  ]
  return groupId === 0 ? [] : entries.filter(({ isGranted }) => isGranted)
}
