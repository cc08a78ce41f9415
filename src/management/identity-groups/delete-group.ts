import { RoleGroupType } from '#common/identity-groups'
import { replyOf } from '../../channels/channel-api'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { useService } from '../../services/service-look-up'
import { reverseEscapeChar } from '../../text/entities'
import { useMountedSignal } from '../../timing/useMountedSignal'

export const mayBeDeleted = ({ type, canDel }: IdentityGroupItem): boolean =>
  type === RoleGroupType.GROUP_TYPE_DIY && Boolean(canDel)

interface Steps {
  /** Once the user has agreed. */
  onStart: (group: IdentityGroupItem) => void
  onDone: () => void
}

/** Asks first. */
export function useDeleteGroup(firstChannelId: number, { onStart, onDone }: Steps) {
  const services = useService(IdentityServices)
  const getSignal = useMountedSignal()
  return async (group: IdentityGroupItem) => {
    const { identityGroupId = '', name } = group
    const content = `您确定要删除 ${reverseEscapeChar(name)} 吗？`
    const question = { title: '删除确认', content, isDangerous: true }
    if ((await ask(question, getSignal())) !== 'ok') return
    onStart(group)
    const reply = await replyOf(services.deleteIdentityGroup({ firstChannelId, identityGroupId }))
    if (reply?.error === 0) onDone()
  }
}
