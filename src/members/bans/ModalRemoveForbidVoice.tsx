import { ConfirmDialog } from '../../components/ConfirmDialog/ConfirmDialog'
import { postWithToasts } from '../member-requests'
import type { BannedMember } from './ForbidVoiceHost'

interface ModalRemoveForbidVoiceProps {
  member: BannedMember
  onClose: () => void
}

export function ModalRemoveForbidVoice({ member, onClose }: ModalRemoveForbidVoiceProps) {
  const { firstChannelId, hashUid } = member
  const path = 'identityGroup/member/ban/remove'
  return (
    <ConfirmDialog
      open
      title="解除禁言"
      content="你确定要将用户解除禁言吗？"
      okText="确认"
      cancelText="取消"
      okIsAsync
      onOk={() => postWithToasts(path, { firstChannelId, hashUid }, { success: '解除禁言成功' })}
      onClose={onClose}
    />
  )
}
