import { type VoiceError, ZvrtcDefine } from '#common/voice/errors'
import { LogLevel, LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import type { StreamSpec } from '../media/constraints'
import { ZvrtcStream } from '../media/stream'
import { giveUp, link, offer } from './connections'
import type { Manager } from './manager'
import { publish_stream } from './requests'
import { isAudioChannel, isRemoteControl } from './state'
import { start_detect_audio_input_timer, start_vad_detect } from './voice-detection'

type Failure = (error: VoiceError) => void

const { ERR_PUBLISH_STREAM_FAILED } = ZvrtcDefine.ErrorCode

/** The user's own stream. An audio channel has one, until that ends. */
export function create_stream(manager: Manager, spec: StreamSpec): ZvrtcStream {
  const { state } = manager
  const { settings, user_info } = state
  settings.spec = spec
  const earlier = state.own_streams.findLast(({ closed }) => !closed)
  if (earlier && isAudioChannel(state)) return earlier
  const stream = new ZvrtcStream(
    manager.stream_config_parser,
    settings.player_type,
    settings.is_player_display,
    { publish_user_id: user_info.user_id, publish_room_id: user_info.room_id },
    true,
    user_info.biz_type,
  )
  stream.setAudioDeviceDetect(state.audioinput_found, state.audiooutput_found)
  stream.createStream(spec)
  listen(manager, stream)
  state.own_streams.push(stream)
  // Whatever it captures after the visit ends at once.
  if (state.is_closed) stream.stop()
  return stream
}

function listen(manager: Manager, stream: ZvrtcStream) {
  const { state, events } = manager
  stream.on('set_audio_mode_result', null, (status) => {
    report(`on_set_audio_mode_call_result : ${status}`)
    events.call('set-audio-mode-result', { status, msg: null })
  })
  if (!isAudioChannel(state)) {
    stream.on('device_disabled', null, () => tell('device-disabled', 'device disabled'))
    return
  }
  stream.on('device_disabled', null, () => {
    state.own_voice.device_disabled = true
    tell('audio-input-device-disable', 'audio input device disabled')
  })
  stream.on('audio_input_device_change', null, () => {
    if (!state.audioinput_found) {
      state.audioinput_found = true
      const { audioinput_found, audiooutput_found } = state
      stream.setAudioDeviceDetect(audioinput_found, audiooutput_found)
      events.call('audio-device-detect', { audioinput_found, audiooutput_found })
    }
    tell('audio-input-device-change', 'audio input device change')
  })
  stream.on('audio_output_device_change', null, () =>
    tell('audio-output-device-change', 'audio output device change'),
  )
  stream.on('audio_input_source_set_change', null, () => {
    if (state.mute.in_mute) state.need_start_audio_input_detect = true
    else start_detect_audio_input_timer(manager)
  })

  function tell(name: DeviceEvent, text: string) {
    if (events.call(name)) report(`${text}, notify upper`, LogLevel.LOG_ERROR)
  }
}

type DeviceEvent =
  | 'device-disabled'
  | 'audio-input-device-disable'
  | 'audio-input-device-change'
  | 'audio-output-device-change'

const report = (text: string, level?: LogLevel) =>
  LogReporterApi.report_log(text, LogNameCode.L_CODE_WEBRTC, level)

/** Lets the others hear the stream. How it went is told by the events, or by the failure. */
export async function publish(
  manager: Manager,
  stream: ZvrtcStream,
  failure?: Failure,
): Promise<void> {
  const { state } = manager
  if (isRemoteControl(state)) return
  LogReporterApi.report_log('publish stream', LogNameCode.L_CODE_PUBLISH)
  if (isAudioChannel(state) && !state.audioinput_found) return
  state.local_stream = stream
  const isOffered = await offer(manager, stream, failure, async (connection, ends) => {
    const { base_info } = manager
    const { answer, isError } = await publish_stream(manager, { base_info, ...ends })
    if (connection.is_closed()) return
    if (isError) {
      giveUp(manager, connection)
      failure?.(ERR_PUBLISH_STREAM_FAILED)
    } else if (answer.stream_id) {
      state.publish_stream_id = answer.stream_id
      connection.set_streamId(answer.stream_id)
      link(manager, connection, answer.stream_id, answer)
    }
  })
  if (isOffered && state.settings.is_vad_detect) start_vad_detect(manager, stream)
}
