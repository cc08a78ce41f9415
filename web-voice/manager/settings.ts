import { isAudioChannel, type ManagerState, type Settings } from './state'

/** What `set_additional_info` takes. Whatever is absent, 0 or empty stays as it is. */
export type AdditionalInfo = Partial<
  Pick<
    Settings,
    | 'nick_name'
    | 'user_roomid'
    | 'cdn_url'
    | 'did'
    | 'is_speaker_assumed'
    | 'audio_volume_interval'
    | 'audio_channel_mic_detect_interval'
    | 'volume_instant_threshold'
    | 'volume_slow_threshold'
    | 'remote_control_command_interval'
    | 'detect_audio_input_interval'
  >
>

const ADDITIONAL: (keyof AdditionalInfo)[] = [
  'nick_name',
  'user_roomid',
  'cdn_url',
  'is_speaker_assumed',
  'audio_volume_interval',
  'audio_channel_mic_detect_interval',
  'volume_instant_threshold',
  'volume_slow_threshold',
  'remote_control_command_interval',
  'detect_audio_input_interval',
]

/** Every call makes a new device id. */
export function set_additional_info({ settings }: ManagerState, info: AdditionalInfo): void {
  const given = ADDITIONAL.filter((name) => info[name]).map((name) => [name, info[name]])
  Object.assign(settings, Object.fromEntries(given))
  settings.did = [info.did, Date.now()].filter(Boolean).join('_')
}

/** The values with which an audio channel begins, whatever was set before. */
export function set_parameters(state: ManagerState): void {
  state.user_info.session_id = 0
  if (!isAudioChannel(state)) return
  state.settings.is_vad_detect = true
  state.settings.volume_instant_threshold = 0.12
  state.settings.volume_slow_threshold = 0.12
}
