import { LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import type { ZvrtcStream } from '../media/stream'
import { ZvrtcVadSate } from '../media/voice-activity'
import type { Manager } from './manager'
import { speakerStatus } from './rules/speaker-status'
import { isAudioChannel } from './state'

/** Tells from now on whether the user speaks. */
export function start_vad_detect(manager: Manager, stream: ZvrtcStream): void {
  const { state, events } = manager
  const { settings } = state
  manager.vad_state?.stop()
  const detector = new ZvrtcVadSate(
    stream,
    settings.volume_instant_threshold,
    settings.volume_slow_threshold,
    settings.volume_threshold,
    isAudioChannel(state) ? settings.audio_channel_mic_detect_interval : settings.detect_interval,
    settings.detect_count,
    state.user_info.biz_type,
  )
  manager.vad_state = detector
  detector.on('vad_state', null, (sample) => events.call('vad-state', sample))
  detector.on('audio_channel_vad_state', null, (sample) => {
    for (const status of speakerStatus(state.own_voice, state.mute, sample)) {
      events.call('speaker-status', status)
    }
  })
  detector.start()
}

/** Whoever chose a microphone is told once whether it brings any sound. */
export function start_detect_audio_input_timer({ state, events, timers }: Manager): void {
  LogReporterApi.report_log('detect audio input timer start success', LogNameCode.L_CODE_HEART)
  timers.once('audio input', state.settings.detect_audio_input_interval, () => {
    const status = state.own_voice.audio_input_detect_result
    state.own_voice.audio_input_detect_result = false
    if (state.mute.in_mute || !state.audioinput_found) return
    LogReporterApi.report_log(`audio input detect result : ${status}`)
    events.call('audio-input-detect-result', { status })
  })
}
