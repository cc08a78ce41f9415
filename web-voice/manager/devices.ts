import { LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import { get_broswer_info } from './rules/browser'
import type { ManagerState } from './state'

/** What a list of devices means for voice. */
export function devicesIn(devices: Omit<MediaDeviceInfo, 'toJSON'>[], broswer: string) {
  const has = (kind: MediaDeviceKind) => devices.some((device) => device.kind === kind)
  const defaultOf = (kind: MediaDeviceKind) =>
    devices.find((device) => device.kind === kind && device.deviceId === 'default')?.groupId
  const [input, output] = [defaultOf('audioinput'), defaultOf('audiooutput')]
  return {
    audioinput_found: has('audioinput'),
    // These browsers don't list what they play on.
    audiooutput_found: has('audiooutput') || ['Firefox', 'IE'].includes(broswer),
    /** The user hears with one device and speaks into another. */
    isDiff: input !== undefined && output !== undefined && input !== output,
  }
}

export async function detect_devices(state: ManagerState): Promise<void> {
  state.audioinput_found = false
  state.audiooutput_found = false
  try {
    const devices = await navigator.mediaDevices.enumerateDevices()
    LogReporterApi.report_log(JSON.stringify(devices), LogNameCode.L_CODE_WEBRTC)
    const { isDiff, ...found } = devicesIn(devices, get_broswer_info().broswer)
    Object.assign(state, found)
    state.is_audio_input_output_diff ||= isDiff
  } catch (error) {
    ZvrtcLogger.log('enumerate devices failed : ', error)
  }
  state.audiooutput_found ||= state.settings.is_speaker_assumed
}
