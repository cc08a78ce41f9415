import { firstValueFrom } from 'rxjs'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { useService } from '../../services/service-look-up'
import { reverseEscapeChar } from '../../text/entities'
import { useMountedSignal } from '../../timing/useMountedSignal'

/** Asks first. */
export function useDeleteGroup(firstChannelId: number, onDone: () => void) {
  const services = useService(IdentityServices)
  const getSignal = useMountedSignal()
  return async ({ identityGroupId = '', name }: IdentityGroupItem) => {
    const content = `您确定要删除 ${reverseEscapeChar(name)} 吗？`
    const question = { title: '删除确认', content, okText: '确认', cancelText: '取消' }
    if ((await ask(question, getSignal())) !== 'ok') return
    const group = { firstChannelId, identityGroupId }
    const reply = await firstValueFrom(services.deleteIdentityGroup(group)).catch(() => undefined)
    if (Number(reply?.error) === 0) onDone()
  }
}
