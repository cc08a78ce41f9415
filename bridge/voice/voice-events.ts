import type { EngineVoiceEvents, SendDelay } from '#common/ipc/voice'
import type { VoiceEventName } from '#common/voice/events'
import type { AudioDevice } from './audio-devices'

/** Of the user's own voice. */
export const SPEAKER_STATUS = { NORMAL: 1, MUTED: 2, SPEAKING: 3 } as const

export interface Speaker {
  uid: number
  volume: number
  /** Milliseconds. */
  receive_rtt?: number
}

/** The engine's state, 0 for success, and the service's answer as JSON text. */
interface VoiceResponse {
  result: number
  response?: string | undefined
}

interface DeviceChange {
  /** Microphones and speakers. */
  devices: AudioDevice[]
  currentDeviceInfo?: AudioDevice | undefined
  /** Whether another device is in use than before. */
  isSwitched: boolean
  /** The user has chosen it himself, as the default device of his system. */
  isMoved: boolean
}

/** What the middleware makes of the engine's reports. */
interface DerivedEvents {
  'speaker-status': {
    status: (typeof SPEAKER_STATUS)[keyof typeof SPEAKER_STATUS]
    volume: number
  }
  /** Five times a second while somebody speaks. The user himself is among them. */
  'speaker-users': { remote_speaker_users_list: Speaker[] }
  'send-delay': SendDelay
  'mute-voice-response': VoiceResponse
  'unmute-voice-response': VoiceResponse
  /** Whether anything was ever heard of the microphone, 30 s after it was opened. */
  'audio-input-detect-result': { status: boolean }
  'audio-input-device-change': DeviceChange
  'audio-output-device-change': DeviceChange
  'audio-input-device-disable': true
  'audio-output-device-disable': true
  'audio-device-detect': { audioinput_found: boolean; audiooutput_found: boolean }
}

type KnownEvents = EngineVoiceEvents & DerivedEvents

/** Those that only the web client raises are known by name alone. */
export type PageVoiceEvents = KnownEvents & {
  [Name in Exclude<VoiceEventName, keyof KnownEvents>]: unknown
} & {
  /** For whoever wants to hear of everything: the payloads without their names. */
  ZV_RTC_SOCKET_GLOBAL_CHANNEL_KEY: unknown
}
