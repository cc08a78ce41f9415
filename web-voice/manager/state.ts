import { type BaseInfo, BizType, ClientType } from '#common/voice/signalling/schema.js'
import type { VoiceEnvironment } from '../config'
import type { ZvrtcConnection } from '../media/connection'
import type { StreamSpec } from '../media/constraints'
import type { PlayerStyle } from '../media/player'
import type { ZvrtcStream } from '../media/stream'
import { type Delays, newDelays } from './rules/delays'
import { newSpeakerList, type SpeakerList } from './rules/speaker-list'
import { newOwnVoice, type OwnVoice } from './rules/speaker-status'
import type { StreamTotals } from './rules/statistics'
import { newVoiceMute, type VoiceMute } from './rules/voice-mute'
import { newVolumes, type Volumes } from './rules/volumes'

/** What stands for the user in the service, from `init` and `join`. */
interface UserInfo {
  app_id: number
  biz_type: number
  client_type: number
  tracer_id: string
  user_id: number
  room_id: number
  /** 0 until he is in the channel. */
  session_id: number
}

/** What its caller may set. Times are milliseconds, but for `detect_interval`. */
export interface Settings {
  nick_name: string
  user_roomid: number
  cdn_url: string
  did: string
  /** Takes the place of the one that the schedule chooses; 0 is none. */
  stream_server_id: number
  spec: StreamSpec
  /** Replaces `spec` for what is received. */
  subscribe_config: StreamSpec | null
  audio_mode: number
  player_type: number
  is_player_display: boolean
  /** Outside audio channels nobody joins without a microphone and a speaker. */
  is_detect_devices: boolean
  /** Whoever has no speaker yet receives what there is to hear all the same. */
  is_speaker_assumed: boolean
  min_bit_rate: number
  max_bit_rate: number
  goog_cpu_overuse_detection: boolean
  enable_svc: boolean
  is_vad_detect: boolean
  volume_instant_threshold: number
  volume_slow_threshold: number
  volume_threshold: number
  /** Seconds */
  detect_interval: number
  detect_count: number
  audio_channel_mic_detect_interval: number
  detect_audio_input_interval: number
  audio_volume_interval: number
  remote_control_command_interval: number
}

/** Where a user's stream is shown. */
export interface PlayerConfig {
  video: boolean
  id: string
  style: PlayerStyle | undefined
}

/** All that a client knows. The files beside this one hold the rules by which it changes. */
export interface ManagerState {
  readonly env: VoiceEnvironment
  is_closed: boolean
  settings: Settings
  user_info: UserInfo
  /** Tells the user's visits apart. */
  user_session_id: string
  client_ip: string
  stream_server_id: number
  signal_agent_list: string[]
  signal_agent_server_list: number[]
  repeated_join_channel_times: number
  audioinput_found: boolean
  audiooutput_found: boolean
  is_audio_input_output_diff: boolean

  /** The answer to the join may still name them. */
  ended_before_join: Set<string>
  /** Their requests were sent. */
  subscribed_stream_list_set: Set<string>
  uid_to_stream_id_map: Map<number, string>
  publish_stream_id: string | null
  /** All that were made for the user himself. An audio channel has one. */
  own_streams: ZvrtcStream[]
  /** It was given to `publish`. */
  local_stream: ZvrtcStream | null
  local_peer_connection: ZvrtcConnection | null
  /** Those that the service has answered. */
  peer_connection_map: Map<string, ZvrtcConnection>
  unanswered_connections: Set<ZvrtcConnection>
  /** By user. */
  ready_stream_map: Map<number, ZvrtcStream>
  stream_id_to_notify_set: Set<string>
  player_config_map: Map<number, PlayerConfig>
  /** The others in the channel, as broadcasts name them. */
  remote_users_baseinfo_map: Map<number, Partial<BaseInfo>>

  mute: VoiceMute
  own_voice: OwnVoice
  /** The input is to be checked as soon as he may be heard. */
  need_start_audio_input_detect: boolean
  volumes: Volumes
  speakers: SpeakerList
  delays: Delays
  stream_totals: Map<string, StreamTotals>
  /** Streams and kinds of media. */
  first_frames: Set<string>
  completed_samples: number
  broad_cast_list: { msg_id: number; msg_context: string }[]
  broad_cast_sequence_id: number
}

const defaults: Settings = {
  nick_name: '',
  user_roomid: 0,
  cdn_url: '',
  did: '',
  stream_server_id: 0,
  spec: { audio: true, video: false },
  subscribe_config: null,
  audio_mode: 1,
  player_type: 0,
  is_player_display: false,
  is_detect_devices: true,
  is_speaker_assumed: false,
  min_bit_rate: 0,
  max_bit_rate: 0,
  goog_cpu_overuse_detection: false,
  enable_svc: false,
  is_vad_detect: false,
  volume_instant_threshold: 0.1,
  volume_slow_threshold: 0.12,
  volume_threshold: 42,
  detect_interval: 1,
  detect_count: 30,
  audio_channel_mic_detect_interval: 100,
  detect_audio_input_interval: 30_000,
  audio_volume_interval: 500,
  remote_control_command_interval: 30,
}

export const newState = (env: VoiceEnvironment): ManagerState => ({
  env,
  is_closed: false,
  settings: { ...defaults },
  user_info: {
    app_id: 0,
    biz_type: 0,
    client_type: ClientType.CT_WEB,
    tracer_id: '',
    user_id: 0,
    room_id: 0,
    session_id: 0,
  },
  user_session_id: '',
  client_ip: '',
  stream_server_id: 0,
  signal_agent_list: [],
  signal_agent_server_list: [],
  repeated_join_channel_times: 0,
  audioinput_found: false,
  audiooutput_found: false,
  is_audio_input_output_diff: false,

  ended_before_join: new Set(),
  subscribed_stream_list_set: new Set(),
  uid_to_stream_id_map: new Map(),
  publish_stream_id: null,
  own_streams: [],
  local_stream: null,
  local_peer_connection: null,
  peer_connection_map: new Map(),
  unanswered_connections: new Set(),
  ready_stream_map: new Map(),
  stream_id_to_notify_set: new Set(),
  player_config_map: new Map(),
  remote_users_baseinfo_map: new Map(),

  mute: newVoiceMute(),
  own_voice: newOwnVoice(),
  need_start_audio_input_detect: false,
  volumes: newVolumes(),
  speakers: newSpeakerList(),
  delays: newDelays(),
  stream_totals: new Map(),
  first_frames: new Set(),
  completed_samples: 0,
  broad_cast_list: [],
  broad_cast_sequence_id: 1,
})

export const isAudioChannel = ({ user_info }: ManagerState) =>
  user_info.biz_type === BizType.BIZ_TYPE_AUDIO_CHANNEL

/** Such a client only receives. */
export const isRemoteControl = ({ user_info }: ManagerState) =>
  user_info.biz_type === BizType.BIZ_TYPE_REMOTE_CONTROL
