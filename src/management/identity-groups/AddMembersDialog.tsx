import { useState } from 'react'
import { replyOf, rowsOf } from '../../channels/channel-api'
import { CommonServices } from '../../channels/common-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { Dialog } from '../../components/Dialog/Dialog'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { type Candidate, idOf } from '../pickers/candidate'
import { ModalAddUser } from '../pickers/ModalAddUser'

interface AddMembersDialogProps {
  firstChannelId: number
  group: IdentityGroupItem
  onClose: () => void
}

export function AddMembersDialog({ firstChannelId, group, onClose }: AddMembersDialogProps) {
  const services = useService(IdentityServices)
  const common = useService(CommonServices)
  const bus = useService(InteractServices)
  const address = { firstChannelId, identityGroupId: group.identityGroupId ?? '' }
  const [chosen, setChosen] = useState<Candidate[]>([])
  async function add() {
    if (chosen.length === 0) return
    const added = services.addUserToGroup({ ...address, memberList: chosen.map(idOf) })
    if ((await replyOf(added))?.error === 0) bus.emit('DIALOG_ADDUSER_CHANGE')
  }
  return (
    <Dialog
      open
      width={510}
      title="添加成员"
      hasFooterLine
      okText="确定"
      cancelText="取消"
      onOk={() => void add()}
      onClose={onClose}
    >
      <ModalAddUser
        onChange={setChosen}
        onSearch={(nickname) =>
          rowsOf(services.searchUserNotInGroup({ ...address, nickname })).then(
            common.rememberMembers,
          )
        }
        onScroll={(current) =>
          rowsOf(services.queryUserListNotInIdentityGroup({ ...address, current })).then(
            common.rememberMembers,
          )
        }
      />
    </Dialog>
  )
}
