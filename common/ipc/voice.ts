import type { VoiceError, ZV_RTC_SDK_SENDER_DELAY_STATUS } from '../voice/errors'

/** Channels between the voice middleware in the main window's page and the voice engine in the host. */
export const RTCIpcEvents = {
  RTC_INIT: 'RTC_INIT',
  RTC_JOIN_CHANNEL: 'RTC_JOIN_CHANNEL',
  RTC_MUTE_VOICE: 'RTC_MUTE_VOICE',
  RTC_UNMUTE_VOICE: 'RTC_UNMUTE_VOICE',
  RTC_STREAM_INIT: 'RTC_STREAM_INIT',
  RTC_TOGGLE_PUBLISH_STREAM: 'RTC_TOGGLE_PUBLISH_STREAM',
  RTC_LEAVE_CHANNEL: 'RTC_LEAVE_CHANNEL',
  RTC_SET_AUDIO_MODE: 'RTC_SET_AUDIO_MODE',
  RTC_SET_REMOTE_USER_AUDIO_VOLUME: 'RTC_SET_REMOTE_USER_AUDIO_VOLUME',
  RTC_GET_REMOTE_USER_AUDIO_VOLUME: 'RTC_GET_REMOTE_USER_AUDIO_VOLUME',
  RTC_MUTE_CHANNEL: 'RTC_MUTE_CHANNEL',
  RTC_UNMUTE_CHANNEL: 'RTC_UNMUTE_CHANNEL',
  RTC_SET_MICROPHONE_VOLUME: 'RTC_SET_MICROPHONE_VOLUME',
  RTC_SET_AUDIO_VOLUME: 'RTC_SET_AUDIO_VOLUME',
  /** Nobody answers it: pages list the devices themselves. */
  RTC_GET_DEVICE: 'RTC_GET_DEVICE',
  RTC_SET_INPUT_DEVICE: 'RTC_SET_INPUT_DEVICE',
  RTC_SET_OUTPUT_DEVICE: 'RTC_SET_OUTPUT_DEVICE',
  RTC_SET_DEFAULT_INPUT_DEVICE: 'RTC_SET_DEFAULT_INPUT_DEVICE',
  RTC_SET_DEFAULT_OUTPUT_DEVICE: 'RTC_SET_DEFAULT_OUTPUT_DEVICE',
  RTC_PUBLISH_STREAM: 'RTC_PUBLISH_STREAM',
  RTC_CHECK_IS_CONNECTING: 'RTC_CHECK_IS_CONNECTING',
  RTC_MUTE_LOCAL_AUDIO_STREAM: 'RTC_MUTE_LOCAL_AUDIO_STREAM',
  RTC_EVENT_BUS: 'RTC_EVENT_BUS',
  RTC_REJOIN_CHANNEL: 'rejoin_channel',
} as const

/** How a voice room is joined: in team mode with the microphone off. The room's modes are the same. */
export const JoinMode = { AUTO_MODE: 1, GROUP_MODE: 2 } as const

/** With what the page opens a voice connection. */
export interface RtcInitParams {
  channelId: number
  userId: number
  userName: string
  roomId: number
  trackerId: string
  did: string
  token: string
  /** Volume of the speaker from the join on. */
  audioVolumeInterval: number
  /** Volume of the microphone from the join on. */
  audioChannelMicDetectInterval: number
  audioMode: number
  appId: number
  bizType: number
  /** The voice service's environment. */
  env: string
}

export interface JoinRequest {
  channelId: number
  userId: number
  /** One of `JoinMode`. */
  joinMode: number
}

/** `err_code` 0 alone means joined. */
export type JoinAnswer = { err_code: 0 } | VoiceError

/**
 * What the main window's page may ask. Where no engine exists the answer is null, false or nothing.
 * A volume is a whole number: up to 300 for the microphone, up to 100 for what is heard.
 */
export interface VoiceCalls {
  /** 0 where the engine is ready. */
  [RTCIpcEvents.RTC_INIT]: (params: RtcInitParams) => number | null
  /** Answers once the engine has joined, or failed to. */
  [RTCIpcEvents.RTC_JOIN_CHANNEL]: (request: JoinRequest) => JoinAnswer | null
  /** What came of it arrives as "on_mute_audio_resp". */
  [RTCIpcEvents.RTC_MUTE_VOICE]: () => boolean
  [RTCIpcEvents.RTC_UNMUTE_VOICE]: () => boolean
  [RTCIpcEvents.RTC_STREAM_INIT]: (kinds: { audio: boolean; video: boolean }) => boolean
  [RTCIpcEvents.RTC_TOGGLE_PUBLISH_STREAM]: (publish: boolean) => boolean
  [RTCIpcEvents.RTC_LEAVE_CHANNEL]: (reason?: string, code?: number) => true
  [RTCIpcEvents.RTC_SET_AUDIO_MODE]: (mode: number) => unknown
  [RTCIpcEvents.RTC_SET_REMOTE_USER_AUDIO_VOLUME]: (uid: number, volume: number) => unknown
  [RTCIpcEvents.RTC_GET_REMOTE_USER_AUDIO_VOLUME]: (uid: number) => number | undefined
  [RTCIpcEvents.RTC_MUTE_CHANNEL]: () => unknown
  [RTCIpcEvents.RTC_UNMUTE_CHANNEL]: (volume?: number) => unknown
  [RTCIpcEvents.RTC_SET_MICROPHONE_VOLUME]: (volume: number) => unknown
  [RTCIpcEvents.RTC_SET_AUDIO_VOLUME]: (volume: number) => unknown
  /** The name is the one that pages see. */
  [RTCIpcEvents.RTC_SET_INPUT_DEVICE]: (device: { deviceName: string }) => true | null
  [RTCIpcEvents.RTC_SET_OUTPUT_DEVICE]: (device: { deviceName: string }) => true | null
  [RTCIpcEvents.RTC_SET_DEFAULT_INPUT_DEVICE]: () => unknown
  [RTCIpcEvents.RTC_SET_DEFAULT_OUTPUT_DEVICE]: () => unknown
  [RTCIpcEvents.RTC_PUBLISH_STREAM]: () => boolean
  /** Whether an engine exists. */
  [RTCIpcEvents.RTC_CHECK_IS_CONNECTING]: () => boolean
  [RTCIpcEvents.RTC_MUTE_LOCAL_AUDIO_STREAM]: (mute: boolean) => unknown
  [RTCIpcEvents.RTC_REJOIN_CHANNEL]: () => unknown
}

type Nothing = Record<string, never>

/** A microphone was to be opened or closed: `state` 0 is success, `msg` the service's JSON answer. */
export interface MuteAnswer {
  isMute: boolean
  state: number
  msg?: string
}

export interface SendDelay {
  status: (typeof ZV_RTC_SDK_SENDER_DELAY_STATUS)[keyof typeof ZV_RTC_SDK_SENDER_DELAY_STATUS]
  /** Milliseconds. */
  send_rtt: number
}

/** What the voice engine tells, by the name under which the page hears of it. */
export interface EngineVoiceEvents {
  /** The ids as the engine reports them. */
  on_join_channel_success: { channel: unknown; uid: unknown }
  on_leave_channel: Nothing
  remote_user_joined: { uid: number }
  'peer-leave': { uid: number }
  remote_user_leaved: { uid: number }
  'remote-user-mute': { uid: number }
  'remote-user-unmute': { uid: number }
  /** These five end the connection. They carry the engine's reason. */
  'force-leave-channel': unknown
  'force-channel-leave-channel': unknown
  'device-change': unknown
  'channel-switch': unknown
  'repeated-join': unknown
  'force-mute': Nothing
  'force-channel-mute': Nothing
  on_mute_audio_resp: MuteAnswer
  'send-delay': SendDelay
  'websock-closed': Nothing
  'publish-failed': Nothing
  /** By uid, the user's own included. */
  onAudioMixVolumes: Record<string, number>
  /** Milliseconds by uid. */
  onAudioRemoteNetDelay: Record<string, number>
  onAudioNetLostRate: number
}

export type RtcBusEvent = {
  [Name in keyof EngineVoiceEvents]: { eventName: Name; payload: EngineVoiceEvents[Name] }
}[keyof EngineVoiceEvents]

export interface VoiceEvents {
  [RTCIpcEvents.RTC_EVENT_BUS]: RtcBusEvent
}
