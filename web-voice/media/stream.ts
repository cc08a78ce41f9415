import { type VoiceError, ZvrtcDefine } from '#common/voice/errors'
import { BizType, LogLevel, LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import type { StreamConfig } from '../stream-config'
import { type MixedAudio, mixAudio } from './audio-mix'
import { CallbackSlots } from './callbacks'
import type { ZvrtcConnection } from './connection'
import { type CaptureChoice, get_constraints, type StreamSpec } from './constraints'
import { type AudioDeviceKind, detect_devices } from './devices'
import { PlayedStream, type PublisherInfo } from './played-stream'
import { RTC_PLAYER_TYPE } from './player'
import { replaceTracks } from './senders'

interface StreamCallbacks {
  /** The capture is lost for good. */
  device_disabled: () => void
  audio_input_device_change: () => void
  audio_output_device_change: () => void
  audio_input_source_set_change: () => void
  set_audio_mode_result: (isSet: boolean) => void
}

type Constraints = ReturnType<typeof get_constraints>

const { L_CODE_WEBRTC, L_CODE_SET_BIZ } = LogNameCode
const { ERR_DEVICE_NOT_FOUND, ERR_GET_USER_MEDIA_FAILED } = ZvrtcDefine.ErrorCode

/** Beside the computer's own sound. */
const MIXED_VOLUME = 0.7

/** The user's own stream, with what it captures, or that of somebody else. */
export class ZvrtcStream extends PlayedStream {
  /** Whatever is captured after the end is let go at once. */
  closed = false
  #spec: StreamSpec = { audio: false, video: false }
  #zvrtc_connection: ZvrtcConnection | null = null
  readonly #callbacks = new CallbackSlots<StreamCallbacks>()
  readonly #choice: CaptureChoice = {
    audio_source: null,
    video_source: null,
    width: null,
    height: null,
    frame_rate: null,
  }
  /** Of the last `init`. */
  #constraints: Constraints | null = null
  #is_real_stream = true
  #is_stream_retried = false
  readonly #devices = new Map<AudioDeviceKind, string[]>()
  /** What ends with the stream. Media from outside belong to whoever gave them. */
  readonly #ownMedia = new Set<MediaStream>()
  #mix: MixedAudio | undefined
  /** One capture after the other, so that the newest wish stays. */
  #capturing: Promise<unknown> = Promise.resolve()

  constructor(
    private stream_config_parser?: StreamConfig,
    player_type: number = RTC_PLAYER_TYPE.AUDIO_PLAYER,
    is_player_display = false,
    info?: PublisherInfo,
    is_publisher = false,
    biz_type?: number,
  ) {
    super(player_type, is_player_display, info, is_publisher, biz_type)
  }

  on<Name extends keyof StreamCallbacks>(name: Name, obj: unknown, cb: StreamCallbacks[Name]) {
    this.#callbacks.set(name, obj, cb)
  }

  createStream(spec: StreamSpec): void {
    this.#spec = spec
  }

  set_zvrtc_connection(connection: ZvrtcConnection): void {
    this.#zvrtc_connection = connection
  }

  get_zvrtc_connection = () => this.#zvrtc_connection

  /** One that isn't real only helps to make a connection. */
  set_is_real_stream(isReal: boolean): void {
    this.#is_real_stream = isReal
  }

  /** Media of the caller, which go on when the stream ends. */
  setMediaStream(media: MediaStream): void {
    this.media_stream = media
  }

  /** Media that arrived for this stream. */
  set_media_stream(media: MediaStream): void {
    this.media_stream = media
    this.#ownMedia.add(media)
  }

  async setAudioDeviceDetect(hasInput: boolean, hasOutput: boolean): Promise<void> {
    this.audioinput_found = hasInput
    this.audiooutput_found = hasOutput
    const found = ['audioinput_found : ', hasInput, ' audiooutput_found : ', hasOutput]
    ZvrtcLogger.log('setAudioDeviceDetect', ...found)
    if (!this.is_publisher) return
    if (!hasInput) this.#watchDevices()
    this.#devices.set('audioinput', await detect_devices('audioinput'))
    this.#devices.set('audiooutput', await detect_devices('audiooutput'))
  }

  /** Captures what the spec asks for. */
  async init(success?: () => void, failure?: (error: VoiceError) => void): Promise<void> {
    if (!(this.is_publisher ? this.audioinput_found : this.audiooutput_found)) {
      ZvrtcLogger.log(`init failed : ${this.neededDevice} not found`)
      failure?.(ERR_DEVICE_NOT_FOUND)
      return
    }
    if (!this.#spec.audio && !this.#spec.video) {
      ZvrtcLogger.log('spec.audio or spec.video should be true')
    }
    const constraints = this.#get_constraints()
    const { audio_source } = this.#choice
    LogReporterApi.report_log(`choose audio source : ${audio_source}`, L_CODE_WEBRTC)
    if (this.#is_real_stream) {
      const text = JSON.stringify(constraints)
      this.report(`, get user media constraints : ${text}`, L_CODE_WEBRTC)
    }
    ZvrtcLogger.log('get user media constraints : ', constraints)
    this.#constraints = constraints
    const media = await this.#capture(constraints)
    if (this.closed) return
    if (!media) {
      failure?.(ERR_GET_USER_MEDIA_FAILED)
      return
    }
    this.#take(media)
    this.#watchDevices()
    this.report(', get user media success', L_CODE_WEBRTC)
    ZvrtcLogger.log('get local stream success : ', media)
    success?.()
  }

  /** For the next capture. A microphone that takes the place of another one is used at once. */
  setAudioSource(deviceId: string): void {
    const isAnother = this.#choice.audio_source !== null
    ZvrtcLogger.log(`setAudioSource ${isAnother ? 'new ' : ''}audio_source : `, deviceId)
    this.#choice.audio_source = deviceId
    if (isAnother) this.#update_audio_source()
    ZvrtcLogger.log('on audio input source set change cb')
    this.#callbacks.call('audio_input_source_set_change')
  }

  /**
   * For the next capture.
   * @offered
   */
  setVideoSource(deviceId: string): void {
    this.#choice.video_source = deviceId
  }

  /** For the next capture. */
  setVideoProfile(profile: { [Value in 'width' | 'height' | 'frame_rate']?: number | string }) {
    for (const name of ['width', 'height', 'frame_rate'] as const) {
      const value = Number.parseInt(String(profile[name]), 10)
      if (value) this.#choice[name] = value
    }
  }

  /** Captures anew as the voice service wants it now, and tells whether that worked. */
  apply_audio_constraints(config?: StreamConfig): void {
    if (!this.is_publisher) return
    this.stream_config_parser = config ?? this.stream_config_parser
    ZvrtcLogger.log('apply audio constraints, stream_config_parser : ', this.stream_config_parser)
    const tell = (isSet: boolean) => {
      ZvrtcLogger.log('on set audio mode result cb : ', isSet)
      this.#callbacks.call('set_audio_mode_result', isSet)
    }
    // Media from outside are captured as their owner likes.
    if (this.media_stream && !this.#ownMedia.has(this.media_stream)) tell(true)
    else this.#create_media_stream('set audio constraints : ', tell)
  }

  #update_audio_source() {
    if (this.is_publisher) this.#create_media_stream('update audio source set audio constraints : ')
    else ZvrtcLogger.log('update audio source fail, is not publish stream')
  }

  async #create_media_stream(occasion: string, tell?: (isSet: boolean) => void) {
    const constraints = this.#get_constraints()
    this.report(`, ${occasion}${JSON.stringify(constraints)}`, L_CODE_SET_BIZ)
    ZvrtcLogger.log(occasion, constraints)
    const media = await this.#capture(constraints)
    if (this.closed) return
    const isSent = !!media && this.#take(media)
    if (media) {
      ZvrtcLogger.log('replace_track res : ', isSent)
      ZvrtcLogger.log('replace_track mute status : ', this.is_muted)
      this.#repeatMute()
    }
    tell?.(isSent)
  }

  #get_constraints(): Constraints {
    return get_constraints(this.#spec, this.#choice, this.stream_config_parser)
  }

  /** Null where there is nothing to capture, or nobody left who wants it. */
  #capture(constraints: Constraints, prefix = ''): Promise<MediaStream | null> {
    const capture = async () => {
      if (this.closed) return null
      try {
        const media = await navigator.mediaDevices.getUserMedia(constraints)
        if (!this.closed) return media
        endTracks(media)
      } catch (error) {
        const name = error instanceof Error ? error.name : String(error)
        ZvrtcLogger.log(`${prefix}get user media failed, error : `, name)
        const text = `, ${prefix}get user media failed, error : ${JSON.stringify(name)}`
        this.report(text, L_CODE_WEBRTC, LogLevel.LOG_ERROR)
      }
      return null
    }
    const captured = this.#capturing.then(capture)
    this.#capturing = captured
    return captured
  }

  /**
   * From now on the stream carries this capture, and so do those who send it, if there are any. What
   * they had before ends once they have it.
   */
  #take(media: MediaStream, prefix = ''): boolean {
    const replaced = [...this.#ownMedia]
    this.set_media_stream(media)
    this.updateAudioImpl()
    if (this.player) this.player.srcObject = media
    media.addEventListener('inactive', (event) => {
      ZvrtcLogger.log('media stream become inactive : ', event)
    })
    for (const track of media.getTracks()) {
      track.onended = (event) => this.#on_track_ended(event)
      const settings = track.getSettings()
      ZvrtcLogger.log(`${prefix}track_setting : `, settings)
      this.report(`, ${prefix}track_setting : ${JSON.stringify(settings)}`, L_CODE_WEBRTC)
    }
    return this.#replace_track(media.getTracks(), () => {
      for (const earlier of replaced) this.#release(earlier)
    })
  }

  #on_track_ended(event: Event) {
    if (this.closed || !this.stream_id) return
    ZvrtcLogger.log('on_track_ended : ', event)
    LogReporterApi.report_log(`on_track_ended : ${event.type}`, L_CODE_WEBRTC)
    if (this.biz_type === BizType.BIZ_TYPE_AUDIO_CHANNEL) {
      ZvrtcLogger.log('audio channel on_track_ended, do nothing')
    } else if (this.#is_stream_retried) this.#on_track_ended_again(event)
    else this.#retry_get_stream()
  }

  async #retry_get_stream() {
    this.#is_stream_retried = true
    ZvrtcLogger.log('retry get user media')
    if (!this.#constraints) {
      this.#on_track_ended_again('retry get user media failed, constraints invalid')
      return
    }
    for (const media of this.#ownMedia) this.#release(media)
    const media = await this.#capture(this.#constraints, 'retry ')
    if (!media) {
      this.#on_track_ended_again('retry get user media failed')
      return
    }
    ZvrtcLogger.log('retry constraints : ', this.#constraints)
    this.#take(media, 'retry ')
  }

  #on_track_ended_again(reason: unknown) {
    if (this.closed) return
    ZvrtcLogger.log('on_track_ended_again : ', reason)
    this.#callbacks.call('device_disabled')
  }

  /** Sends the computer's sound along with the user's voice. */
  start_mix(desktop_stream: MediaStream | undefined): void {
    ZvrtcLogger.log('start mix desktop_stream : ', desktop_stream)
    this.#sendMix('start mix', [desktop_stream], MIXED_VOLUME)
  }

  stop_mix(): void {
    ZvrtcLogger.log('stop mix')
    this.#sendMix('stop mix', [], 1)
  }

  #sendMix(occasion: string, others: (MediaStream | undefined)[], volume: number) {
    const { media_stream } = this
    if (!this.is_publisher) ZvrtcLogger.log(`${occasion} fail, is not publisher`)
    else if (!this.#zvrtc_connection) ZvrtcLogger.log(`${occasion} fail, zvrtc_connection is null`)
    else if (!media_stream || !others.every((other) => !!other)) {
      const text = `${occasion} fail, have not two streams, voice stream : `
      const desktop = others.flatMap((other) => [', desktop_stream : ', other])
      ZvrtcLogger.log(text, media_stream, ...desktop)
    } else {
      const mix = mixAudio([...others, media_stream], volume)
      this.#replace_track(mix.track ? [mix.track] : [], () => {}, `${occasion}, `)
      this.#mix = mix
    }
  }

  /** Answers at once whether there are senders. */
  #replace_track(tracks: MediaStreamTrack[], whenDone: () => void, occasion = ''): boolean {
    const replacedMix = this.#mix
    this.#mix = undefined
    const senders = this.#zvrtc_connection?.get_peer_connection()?.getSenders() ?? []
    ZvrtcLogger.log(`${occasion}replace track, senders : `, senders)
    replaceTracks(senders, tracks, (error) => {
      ZvrtcLogger.log(`${occasion}sender replaceTrack failed, err : `, error)
      const text = `, ${occasion}retry replaceTrack failed, error : ${JSON.stringify(String(error))}`
      this.report(text, L_CODE_WEBRTC, LogLevel.LOG_ERROR)
    }).then(() => {
      replacedMix?.end()
      whenDone()
    })
    return senders.length > 0
  }

  /** The page tells one stream of its devices: the last one that asked for it. */
  #watchDevices() {
    if (navigator.mediaDevices) navigator.mediaDevices.ondevicechange = this.#on_device_change
  }

  #on_device_change = async (event: Event) => {
    ZvrtcLogger.log('on_device_change : ', event, 'is_publisher : ', this.is_publisher)
    if (!this.is_publisher) return
    if (await this.#haveChanged('audioinput')) {
      ZvrtcLogger.log('on_device_change mute status : ', this.is_muted)
      this.#repeatMute()
      this.#callbacks.call('audio_input_device_change')
    }
    if (await this.#haveChanged('audiooutput')) this.#callbacks.call('audio_output_device_change')
  }

  /** Only their number counts. */
  async #haveChanged(kind: AudioDeviceKind): Promise<boolean> {
    const devices = await detect_devices(kind)
    const earlier = this.#devices.get(kind) ?? devices
    const haveChanged = earlier.length !== devices.length
    this.#devices.set(kind, devices)
    ZvrtcLogger.log(`${kind} devices changed : `, haveChanged)
    if (haveChanged) {
      ZvrtcLogger.log(`old ${kind} devices : `, earlier, `curr ${kind} devices : `, devices)
      const lists = `old ${kind} devices : ${earlier}curr ${kind} devices : ${devices}`
      LogReporterApi.report_log(`${kind} devices changed, ${lists}`, L_CODE_WEBRTC)
    }
    return haveChanged && !this.closed
  }

  #repeatMute() {
    if (this.is_muted) this.muteAudio()
    else this.unmuteAudio()
  }

  stop(): void {
    this.report(', zvrtc stream stop is called')
    this.closed = true
    this.endPlaying()
    this.stop_media_stream()
    this.#mix?.end()
    if (navigator.mediaDevices?.ondevicechange === this.#on_device_change) {
      navigator.mediaDevices.ondevicechange = null
    }
  }

  /**
   * Does nothing, like the next two: `stop` ends a stream.
   * @offered
   */
  close(): void {}
  /** @offered */
  muteVideo(): void {}
  /** @offered */
  unmuteVideo(): void {}

  /** Media from outside stay. */
  stop_media_stream(): void {
    if (this.media_stream && this.#ownMedia.has(this.media_stream)) this.media_stream = null
    for (const media of this.#ownMedia) this.#release(media)
  }

  #release(media: MediaStream) {
    this.#ownMedia.delete(media)
    endTracks(media)
  }
}

function endTracks(media: MediaStream) {
  for (const track of media.getTracks()) {
    track.onended = null
    track.stop()
  }
}
