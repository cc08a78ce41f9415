import type { AudioChannelVadState } from '../../media/voice-activity'
import type { SpeakerStatus } from '../events'
import type { VoiceMute } from './voice-mute'

/** What the user's own microphone brought so far. */
export interface OwnVoice {
  /** It is lost. */
  device_disabled: boolean
  device_disabled_firts_notify: boolean
  pre_mute_status: boolean
  /** There was sound since the last check of the input. */
  audio_input_detect_result: boolean
}

export const QUIET: SpeakerStatus = { status: 1, volume: 0 }
export const MUTED: SpeakerStatus = { status: 2, volume: 0 }

export const newOwnVoice = (): OwnVoice => ({
  device_disabled: false,
  device_disabled_firts_notify: false,
  pre_mute_status: true,
  audio_input_detect_result: false,
})

/** What a sample says about the user. While he is muted, only that he has become so. */
export function speakerStatus(
  own: OwnVoice,
  { recv_first_unmute_voice }: VoiceMute,
  { mute_state, vad, volume }: AudioChannelVadState,
): SpeakerStatus[] {
  if (mute_state || !recv_first_unmute_voice || own.device_disabled) {
    const news: SpeakerStatus[] = []
    if (own.device_disabled && !own.device_disabled_firts_notify) news.push(QUIET)
    own.device_disabled_firts_notify ||= own.device_disabled
    if (mute_state && recv_first_unmute_voice && !own.pre_mute_status) {
      own.pre_mute_status = true
      news.push(MUTED)
    }
    return news
  }
  own.pre_mute_status = false
  // Where nothing was measured since the last sample, that one still holds.
  if (!volume?.origin_energy) return []
  if (Math.trunc(volume.origin_energy) > 0) own.audio_input_detect_result = true
  return [vad ? { status: 3, volume: Math.trunc(volume.energy) } : QUIET]
}
