import { getUnixTimestamp } from '../text/times'
import type { VoiceUserInfo } from './voice-connection'
import type { VoiceMember } from './voice-room'

/** Somebody in a voice room, as the server tells of him. */
export interface SentPerson {
  uid: number | string
  hashid?: string
  avatar?: string
  nickname?: string
  channelNickname?: string
  identityGroupType?: number | string
  /** Colour of the role's label. */
  themeColor?: string
  /** 1 while the microphone is open. */
  voiceStatus?: number
  /** 1 while the speaker is off. */
  isMute?: number
  /** Whether he is on the stage. */
  isOnWheat?: number | boolean
}

const OPEN = 1

export function toVoiceUserInfo({
  avatar: headUrl,
  isMute,
  voiceStatus = 0,
  identityGroupType = 0,
  ...person
}: SentPerson): VoiceUserInfo {
  const isOpen = voiceStatus === OPEN
  return {
    ...person,
    headUrl,
    identityGroupType: Number(identityGroupType),
    voiceStatus,
    isVoiceMuted: !isOpen,
    isAudioMuted: isMute === 1,
    lastVoiceUnMuteTime: isOpen ? getUnixTimestamp() : 0,
  }
}

/** For the room that the user is in. When somebody spoke last he has heard himself. */
export function toConnectedUser(person: SentPerson): VoiceUserInfo {
  const { lastVoiceUnMuteTime: _, ...user } = toVoiceUserInfo(person)
  return user
}

/** As cards show him. When he opened his microphone last is known here alone. */
export const toVoiceMember = (
  { identityGroupType = 0, ...person }: SentPerson,
  known?: VoiceMember,
): VoiceMember => ({
  ...person,
  identityGroupType: Number(identityGroupType),
  lastUnMuteTime: known?.lastUnMuteTime ?? 0,
})
