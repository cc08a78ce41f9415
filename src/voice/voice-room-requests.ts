import type { ApiEnvelope } from '#common/webapi/types'
import { change } from '../channels/channel-api'
import { userHttp } from '../webapi/http'
import type { SentPerson } from './sent-person'
import type { VoiceMode } from './voice-settings'

export interface VoiceRoomInfo extends Record<string, unknown> {
  /** Free without one. */
  mode?: VoiceMode
  voiceUserInfo?: { userInfos?: SentPerson[] }
}

/** Milliseconds. Somebody waits to be connected. */
const PATIENCE = 30_000
const SPEAKER_OFF = 1
const SPEAKER_ON = 2

/** How one speaks in a room, and who is there. */
export const requestVoiceInfo = (
  firstChannelId: number,
  secondChannelId: number,
): Promise<ApiEnvelope<VoiceRoomInfo>> =>
  userHttp.post(
    '/pcgapi/ordnc/voice/info',
    { firstChannelId, secondChannelId },
    { options: { timeout: PATIENCE } },
  )

/** Lets the others in the room see whether the user hears them. */
export async function syncLoundnessOutStatusToRemote({
  fid: firstChannelId,
  sid: secondChannelId,
  isMute,
}: {
  fid: number
  sid: number
  isMute: boolean
}): Promise<boolean> {
  const type = isMute ? SPEAKER_OFF : SPEAKER_ON
  const reply = await change(
    'audio/mic/setUserMute',
    { firstChannelId, secondChannelId, type },
    null,
  )
  return reply?.error === 0
}
