import { useSubChannelGroupByID } from '../../channels/rooms/groups'
import type { MenuEntry } from '../../components/PopupMenu/MenuEntries'
import { useAppSelector } from '../../store/app-hooks'
import { switchNotices } from './switch-notices'

/** What the user may do with a group. Entries that open a dialog come with that dialog. */
export function useGroupEntries(firstChannelId: number, id: number): MenuEntry[] {
  const group = useSubChannelGroupByID(id, firstChannelId)
  const { groupNotify } = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData,
  )
  const rooms = group?.sidList ?? []
  // Rooms outside of all groups are no group to be switched together.
  if (!groupNotify || id === 0 || rooms.length === 0) return []
  return [
    {
      key: 'notify',
      label: '消息通知',
      entries: [
        { key: 'on', label: '接收通知', onClick: () => switchNotices(firstChannelId, rooms, true) },
        {
          key: 'off',
          label: '不接收通知',
          onClick: () => switchNotices(firstChannelId, rooms, false),
        },
      ],
    },
  ]
}
