import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'
import type { InteractEvent } from '../../services/dialog-bus/events'
import { useChannelManageStore } from '../channel-management'

const AddMembers = loadedLater(async () => (await import('./AddMembersDialog')).AddMembersDialog)
const FansConditions = loadedLater(
  async () => (await import('./FansConditionsDialog')).FansConditionsDialog,
)
const SubChannelSelector = loadedLater(
  async () => (await import('./SubChannelSelectorDialog')).SubChannelSelectorDialog,
)

/** Chooses who else belongs to the group in the editor. */
export function AddIdentityGroupMemberModal() {
  const [request, close] = useGroupDialog(({ data }) =>
    data === 'DIALOG_ADD_USER' ? {} : undefined,
  )
  return request && <AddMembers {...request} onClose={close} />
}

/** Says what fans must be to belong to that group. */
export function ModalAddUserByFans() {
  const [request, close] = useGroupDialog(({ data }) =>
    data === 'DIALOG_ADD_USER_BY_TYPE' ? {} : undefined,
  )
  return request && <FansConditions {...request} onClose={close} />
}

/** Chooses the rooms that it may view, or where it may speak. */
export function ModalSubChannelSelector() {
  const [request, close] = useGroupDialog(({ data }) =>
    typeof data === 'object' &&
    'dialogName' in data &&
    data.dialogName === 'DIALOG_SELECT_SUBCHANNEL'
      ? data
      : undefined,
  )
  return request && <SubChannelSelector {...request} onClose={close} />
}

function useGroupDialog<Request extends object>(
  read: (event: InteractEvent) => Request | undefined,
) {
  const group = useChannelManageStore('currentIdentityGroup')
  const [request, close] = useChannelDialog((event) =>
    event.type === 'SHOW_DIALOG' ? read(event) : undefined,
  )
  return [request && group && { ...request, group }, close] as const
}
