import type { StreamConfig } from '../stream-config'

/** What a stream carries. */
export interface StreamSpec {
  audio: boolean
  video: boolean
}

/** What the user has chosen for his stream. The rest is the voice service's choice. */
export interface CaptureChoice {
  audio_source: string | null
  video_source: string | null
  width: number | null
  height: number | null
  frame_rate: number | null
}

/** Of a stream that the voice service has told nothing about. */
const PLAIN_AUDIO = {
  echo_cancellation: true,
  noise_suppression: false,
  auto_gain_control: true,
  channel_count: 2,
  volume: 1,
  sample_rate: 48000,
}

export function get_constraints(
  { audio, video }: StreamSpec,
  choice: CaptureChoice,
  config: StreamConfig | undefined,
) {
  return {
    audio: audio && audioConstraints(choice, config),
    video: video && videoConstraints(choice, config),
  }
}

function audioConstraints({ audio_source }: CaptureChoice, config: StreamConfig | undefined) {
  const wanted = {
    ...PLAIN_AUDIO,
    ...config?.get_webrtc_3a_switch(),
    ...config?.get_audio_config_info(),
  }
  return {
    echoCancellation: wanted.echo_cancellation,
    noiseSuppression: wanted.noise_suppression,
    autoGainControl: wanted.auto_gain_control,
    channelCount: wanted.channel_count,
    volume: wanted.volume,
    sampleRate: wanted.sample_rate,
    ...exactDevice(audio_source),
  }
}

function videoConstraints(choice: CaptureChoice, config: StreamConfig | undefined) {
  const given = config?.get_video_config_info()
  const exact = (...values: (number | null | undefined)[]) => {
    const value = values.find(Boolean)
    return value ? { exact: value } : {}
  }
  return {
    ...exactDevice(choice.video_source),
    width: exact(choice.width, given?.width),
    height: exact(choice.height, given?.height),
    frameRate: exact(choice.frame_rate, given?.frame_rate),
  }
}

const exactDevice = (deviceId: string | null) => (deviceId ? { deviceId: { exact: deviceId } } : {})
