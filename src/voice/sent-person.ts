import { getUnixTimestamp } from '../text/times'
import type { VoiceUserInfo } from './voice-connection'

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
