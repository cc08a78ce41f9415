import { LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import type { Manager } from './manager'

/** How the microphone is heard: 1 is for talk, 2 for music, 3 without noise. */
export function set_audio_mode(manager: Manager, mode: number): void {
  tell(`set audio mode : ${mode}`)
  manager.state.settings.audio_mode = mode
  query_new_media_config(manager)
}

/** Asks the service what the mode means now, and captures that way. */
export function query_new_media_config({ state, events, stream_config_parser }: Manager): void {
  stream_config_parser?.query_new_media_config(state.settings.audio_mode, () => {
    if (state.is_closed) return
    if (state.local_stream) {
      state.local_stream.apply_audio_constraints(stream_config_parser)
      return
    }
    const text = 'on_set_audio_mode_call_result : false'
    LogReporterApi.report_log(text, LogNameCode.L_CODE_WEBRTC)
    events.call('set-audio-mode-result', { status: false, msg: '无麦克风权限, 切换模式失败' })
  })
}

/** Lets the others hear the computer's sound as well. */
export function start_audio_mix({ state }: Manager, desktop_stream: MediaStream | undefined): void {
  if (!state.local_stream || !desktop_stream) return
  tell(`start audio mix, desktop_stream : ${desktop_stream.id}`)
  state.local_stream.start_mix(desktop_stream)
}

export function stop_audio_mix({ state }: Manager): void {
  if (!state.local_stream) return
  tell('stop audio mix')
  state.local_stream.stop_mix()
}

function tell(text: string) {
  ZvrtcLogger.log(text)
  LogReporterApi.report_log(text)
}
