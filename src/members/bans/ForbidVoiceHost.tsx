import { CommonServices } from '../../channels/common-services'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { ModalForbidVoice } from './ModalForbidVoice'
import { ModalRemoveForbidVoice } from './ModalRemoveForbidVoice'

export interface BannedMember {
  firstChannelId: number | string
  hashUid: string
  name: string
}

/** Bans the member whom a menu has named, or lifts his ban. */
export function ForbidVoiceHost() {
  const common = useService(CommonServices)
  const ban = useAppSelector((state) => state.common.forbid)
  const {
    forbidVoiceName: name = '',
    forbidVoiceHashUid: hashUid = '',
    forbidVoiceFirstChannelId: firstChannelId = 0,
  } = ban
  if (!ban.forbidVoiceDialogVisible) return null
  const member = { firstChannelId, hashUid, name }
  const props = { member, onClose: () => common.resetForbidVoiceData() }
  // Each member has a dialog of his own, so that a late answer closes no other.
  const key = `${firstChannelId}-${hashUid}`
  return ban.forbidVoiceStatus ? (
    <ModalRemoveForbidVoice key={key} {...props} />
  ) : (
    <ModalForbidVoice key={key} {...props} />
  )
}
