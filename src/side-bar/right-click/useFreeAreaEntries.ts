import type { MenuEntry } from '../../components/PopupMenu/MenuEntries'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'

/** What the user may add to the channel. */
export function useFreeAreaEntries(): MenuEntry[] {
  const bus = useService(InteractServices)
  const { moreCreateGroup, moreCreateSubChannel } = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData,
  )
  const entries = [
    { action: 'CREATE_GROUP', label: '创建分组', isGranted: moreCreateGroup },
    { action: 'CREATE_SUB_CHANNEL', label: '创建子频道', isGranted: moreCreateSubChannel },
  ] as const
  return entries
    .filter(({ isGranted }) => isGranted)
    .map(({ action: key, label }) => ({
      key,
      label,
      onClick: () => bus.emit('CLICK_GROUP_MENU', key),
    }))
}
