import { isEqual } from 'es-toolkit'
import {
  JoinMode,
  type JoinRequest,
  type MuteAnswer,
  RTCIpcEvents,
  type RtcInitParams,
} from '#common/ipc/voice'
import { ZV_RTC_SDK_SENDER_DELAY_STATUS } from '#common/voice/errors'
import { EventEmitter } from '../event-emitter'
import { call, listen } from '../host-link'
import { logger } from '../logger'
import { AudioDevices, listAudioDevices } from './audio-devices'
import { MuteAudioManager } from './mute-audio-manager'
import { type PageVoiceEvents, SPEAKER_STATUS } from './voice-events'

/** A louder voice speaks. */
const speakMinVolume = 10
const SILENCE_MS = 1000
const DELAY_REPORT_MS = 2000
const SILENT_MICROPHONE_MS = 30_000
const DEVICES_AFTER_JOIN_MS = 100

type Timer = ReturnType<typeof setTimeout>

/**
 * The main window's way to the voice engine. It raises all that the engine tells by its own name, and
 * what follows from it: who speaks, the delay, what came of opening the microphone, and the devices,
 * which it keeps following.
 */
export class ZvRTCMiddleware extends EventEmitter<PageVoiceEvents> {
  readonly #inputs = new AudioDevices('audioinput', {
    setNamed: (device) => call(RTCIpcEvents.RTC_SET_INPUT_DEVICE, device),
    setDefault: () => call(RTCIpcEvents.RTC_SET_DEFAULT_INPUT_DEVICE),
  })
  readonly #outputs = new AudioDevices('audiooutput', {
    setNamed: (device) => call(RTCIpcEvents.RTC_SET_OUTPUT_DEVICE, device),
    setDefault: () => call(RTCIpcEvents.RTC_SET_DEFAULT_OUTPUT_DEVICE),
  })
  // Listens to the host before its owner: a next request is on its way when the page hears of the last.
  readonly #micMuteManager = new MuteAudioManager((answer) =>
    this.emit('on_mute_audio_resp', answer),
  )
  #loginUid = 0
  #volumes: Record<string, number> = {}
  #delays: Record<string, number> = {}
  #sendRTT = 0
  /** As it was told last. */
  #ownVoice: PageVoiceEvents['speaker-status'] = { status: SPEAKER_STATUS.NORMAL, volume: 0 }
  #speakerIsMute = false
  #wasHeard = false
  #isFollowingDevices = false
  #lastDeviceChange: Promise<void> = Promise.resolve()
  #silence: Timer | undefined
  #delayReports: Timer | undefined
  #silentMicrophone: Timer | undefined

  constructor() {
    super()
    this.on('onAudioMixVolumes', (volumes) => this.#takeVolumes(volumes))
    this.on('onAudioRemoteNetDelay', (delays) => {
      this.#delays = delays
      this.#sendRTT = Number(delays[this.#loginUid] ?? this.#sendRTT)
    })
    this.on('on_mute_audio_resp', (answer) => this.#takeMuteAnswer(answer))
    this.on('on_join_channel_success', () => {
      this.#startDelayReports()
      setTimeout(() => this.#reportMissingDevices(), DEVICES_AFTER_JOIN_MS)
    })
    this.on('on_leave_channel', () => this.#stopReports())
    listen(RTCIpcEvents.RTC_EVENT_BUS, ({ eventName, payload }) => this.emit(eventName, payload))
    this.#readDevices()
    this.observeDeviceChange()
  }

  init(params: Omit<RtcInitParams, 'env'>) {
    this.#loginUid = params.userId
    const env = hostChannel.environment.config.RTC_ENV || 'Live'
    return call(RTCIpcEvents.RTC_INIT, { ...params, env })
  }

  /** Answers what the host answers: only `err_code` 0 means joined. */
  async joinChannel(request: JoinRequest) {
    this.#loginUid = request.userId
    this.#stopReports()
    await this.#readDevices()
    this.observeDeviceChange()
    await this.togglePublishStream(request.joinMode !== JoinMode.GROUP_MODE)
    const answer = await call(RTCIpcEvents.RTC_JOIN_CHANNEL, request)
    if (answer?.err_code === 0) this.#reportDelay(0)
    return answer
  }

  initStream(kinds: { audio: boolean; video: boolean }) {
    return call(RTCIpcEvents.RTC_STREAM_INIT, kinds)
  }

  togglePublishStream(publish: boolean) {
    if (publish) this.#chooseDevicesAgain()
    return call(RTCIpcEvents.RTC_TOGGLE_PUBLISH_STREAM, publish)
  }

  /** What came of it is told by "mute-voice-response". */
  async muteVoice(): Promise<void> {
    await this.#micMuteManager.mute()
  }

  /** What came of it is told by "unmute-voice-response". */
  async unMouteVoice(): Promise<void> {
    await this.#micMuteManager.unmute()
  }

  muteLocalAudioStream(mute: boolean) {
    return call(RTCIpcEvents.RTC_MUTE_LOCAL_AUDIO_STREAM, mute)
  }

  leaveChannel(reason?: string, code?: number) {
    this.#stopReports()
    this.#micMuteManager.forget()
    return call(RTCIpcEvents.RTC_LEAVE_CHANNEL, reason, code)
  }

  setAudioMode(mode: number) {
    return call(RTCIpcEvents.RTC_SET_AUDIO_MODE, mode)
  }

  getRemoteUserAudioVolume(uid: number) {
    return call(RTCIpcEvents.RTC_GET_REMOTE_USER_AUDIO_VOLUME, uid)
  }

  setRemoveUserAudioVolume(uid: number, volume: number) {
    return call(RTCIpcEvents.RTC_SET_REMOTE_USER_AUDIO_VOLUME, uid, volume)
  }

  muteChannel() {
    return call(RTCIpcEvents.RTC_MUTE_CHANNEL)
  }

  unMuteChannel(volume?: number) {
    return call(RTCIpcEvents.RTC_UNMUTE_CHANNEL, volume)
  }

  setMicrophoneVolume(volume: number) {
    return call(RTCIpcEvents.RTC_SET_MICROPHONE_VOLUME, volume)
  }

  setAudioVolume(volume: number) {
    return call(RTCIpcEvents.RTC_SET_AUDIO_VOLUME, volume)
  }

  /** The default device where there is none of that id. */
  async setInputDevice(deviceId?: string): Promise<true> {
    await this.#inputs.choose(deviceId)
    return true
  }

  async setOutputDevice(deviceId?: string): Promise<true> {
    await this.#outputs.choose(deviceId)
    return true
  }

  /** @offered */
  setDefaultInputDevice() {
    return call(RTCIpcEvents.RTC_SET_DEFAULT_INPUT_DEVICE)
  }

  /** @offered */
  setDefaultOutputDevice() {
    return call(RTCIpcEvents.RTC_SET_DEFAULT_OUTPUT_DEVICE)
  }

  getDevice() {
    return listAudioDevices()
  }

  /** Whether the host holds an engine. */
  checkIsConnecting() {
    return call(RTCIpcEvents.RTC_CHECK_IS_CONNECTING)
  }

  /** @offered */
  reJoinChannel() {
    return call(RTCIpcEvents.RTC_REJOIN_CHANNEL)
  }

  observeDeviceChange(): void {
    const { mediaDevices } = navigator
    if (this.#isFollowingDevices || !mediaDevices?.addEventListener) return
    this.#isFollowingDevices = true
    // One headset raises several notices at once.
    mediaDevices.addEventListener('devicechange', () => {
      this.#lastDeviceChange = this.#lastDeviceChange
        .then(() => this.#followDevices())
        .catch((error) => logger.error('The change of devices', error))
    })
  }

  async #chooseDevicesAgain() {
    const choices = [this.#inputs, this.#outputs].map((own) => own.choose(own.current?.deviceId))
    await Promise.all(choices).catch((error) => logger.error('The devices', error))
  }

  async #followDevices() {
    const devices = await listAudioDevices()
    const follow = async (kind: 'input' | 'output', own: AudioDevices) => {
      const before = own.current
      const news = await own.follow(devices)
      if (!news) return
      const isSwitched = own.current?.groupId !== before?.groupId
      const isMoved = news === 'moved'
      const change = { devices, currentDeviceInfo: own.current, isSwitched, isMoved }
      this.emit(`audio-${kind}-device-change`, change)
    }
    await follow('input', this.#inputs)
    await follow('output', this.#outputs)
    if (await this.checkIsConnecting()) this.#reportMissingDevices()
  }

  async #readDevices() {
    const devices = await listAudioDevices()
    this.#inputs.take(devices)
    this.#outputs.take(devices)
  }

  #reportMissingDevices() {
    const audioinput_found = !this.#inputs.isMissing
    const audiooutput_found = !this.#outputs.isMissing
    if (!audioinput_found) this.emit('audio-input-device-disable', true)
    if (!audiooutput_found) this.emit('audio-output-device-disable', true)
    this.emit('audio-device-detect', { audioinput_found, audiooutput_found })
  }

  #takeVolumes(volumes: Record<string, number>) {
    if (isEqual(volumes, this.#volumes)) return
    this.#volumes = volumes
    const own = volumes[this.#loginUid] ?? 0
    this.#takeOwnVolume(own)
    if (own !== 0) this.#wasHeard = true
    const remote_speaker_users_list = Object.entries(volumes)
      .filter(([, volume]) => volume > speakMinVolume)
      .map(([uid, volume]) => ({ uid: Number(uid), volume, receive_rtt: this.#delays[uid] }))
    this.emit('speaker-users', { remote_speaker_users_list })
  }

  /** Pauses between words are no silence. */
  #takeOwnVolume(volume: number) {
    if (volume !== 0 || this.#ownVoice.volume === 0) {
      this.#reportOwnVoice(volume)
      return
    }
    this.#silence ??= setTimeout(() => this.#reportOwnVoice(0), SILENCE_MS)
  }

  #reportOwnVoice(volume: number) {
    const isSpeaking = volume > speakMinVolume
    if (isSpeaking || volume === 0) {
      clearTimeout(this.#silence)
      this.#silence = undefined
    }
    const { MUTED, NORMAL, SPEAKING } = SPEAKER_STATUS
    const heard = isSpeaking ? SPEAKING : NORMAL
    const own = { status: this.#speakerIsMute ? MUTED : heard, volume }
    if (isEqual(own, this.#ownVoice)) return
    this.#ownVoice = own
    this.emit('speaker-status', own)
  }

  #takeMuteAnswer({ isMute, state, msg }: MuteAnswer) {
    const name = isMute ? 'mute-voice-response' : 'unmute-voice-response'
    this.emit(name, { result: state, response: msg })
    if (Number(state) !== 0) return
    this.#speakerIsMute = isMute
    clearTimeout(this.#silentMicrophone)
    if (isMute) return
    this.#silentMicrophone = setTimeout(
      () => this.emit('audio-input-detect-result', { status: this.#wasHeard }),
      SILENT_MICROPHONE_MS,
    )
  }

  #startDelayReports() {
    clearInterval(this.#delayReports)
    const report = () => this.#reportDelay(this.#inputs.current ? this.#sendRTT : 0)
    this.#delayReports = setInterval(report, DELAY_REPORT_MS)
  }

  #reportDelay(send_rtt: number) {
    const { CAN_NOT_GET_DELAY, NORMAL_DELAY } = ZV_RTC_SDK_SENDER_DELAY_STATUS
    const status = send_rtt === -1 ? CAN_NOT_GET_DELAY : NORMAL_DELAY
    this.emit('send-delay', { status, send_rtt })
  }

  #stopReports() {
    clearInterval(this.#delayReports)
    clearTimeout(this.#silentMicrophone)
    // Nobody is heard any more, which the engine doesn't tell.
    this.#takeVolumes({})
  }
}
