import { BizType, type LogLevel, LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import {
  attachSinkId,
  createAudioPlayer,
  createVideoPlayer,
  endPlayer,
  letSound,
  type PlayerStyle,
  RTC_PLAYER_TYPE,
} from './player'
import { type MeterVolume, SoundMeter } from './sound-meter'

/** Whose stream it is. */
export interface PublisherInfo {
  publish_user_id: number
  publish_room_id: number
}

export interface StreamVolume extends MeterVolume {
  uid: number | undefined
}

/** Sound and video of one user, as far as it makes no difference whether they are captured here. */
export class PlayedStream {
  stream_id: string | null = null
  media_stream: MediaStream | null = null
  protected is_muted = false
  protected audioinput_found = false
  protected audiooutput_found = false
  protected player: HTMLMediaElement | null = null
  #is_playing = false
  /** From 0 to 1, once it was set. */
  #volume: number | null = null
  #unmute_start_time = 0
  #volume_threshold = 42
  #meter: { context: AudioContext; sound: SoundMeter; media: MediaStream } | null = null

  constructor(
    private player_type: number,
    private readonly is_player_display: boolean,
    private readonly info: PublisherInfo | undefined,
    protected readonly is_publisher: boolean,
    protected readonly biz_type: number | undefined,
  ) {}

  setStreamId(id: string): void {
    this.stream_id = id
  }

  getStreamId = () => this.stream_id
  /** @offered */
  getId = () => this.stream_id
  getUserId = () => this.info?.publish_user_id
  getRoomId = () => this.info?.publish_room_id
  getInfo = () => this.info
  getIsPublisher = () => this.is_publisher
  /** @offered */
  getBizType = () => this.biz_type
  isPlaying = () => this.#is_playing
  isMute = () => this.is_muted
  /** In seconds, 0 before the first time. */
  getUnmuteStartTime = () => this.#unmute_start_time
  /**
   * From 0 to 1.
   * @offered
   */
  getAudioLevel = () => this.player?.volume ?? 0

  set_volume_threshold(threshold: number): void {
    this.#volume_threshold = threshold
  }

  /** Shows the stream in a new player. Only a displayed one, or a video, needs the page's element. */
  play(element_id?: string, style?: PlayerStyle): void {
    if (!this.hasDevice('play')) return
    if (this.isOwnVoice()) {
      ZvrtcLogger.log('publish stream do not play')
      return
    }
    const { stream_id } = this
    ZvrtcLogger.log(
      'play is called, stream_id : ',
      stream_id,
      ', element_id : ',
      element_id,
      ', style : ',
      style,
    )
    this.removeElement()
    this.createElement(element_id, style)
    this.report(', zvrtc stream play is called')
    this.#is_playing = true
    if (!this.player) return
    if (this.#volume !== null) {
      ZvrtcLogger.log(
        'update volume is called, stream_id : ',
        stream_id,
        ', volume_level : ',
        this.#volume,
      )
      this.player.volume = this.#volume
    }
    letSound(this.player)
  }

  resume(): void {
    this.report(', zvrtc stream resume is called')
    if (this.player) letSound(this.player)
  }

  update_player_type(player_type: number, element_id?: string, style?: PlayerStyle): void {
    if (!this.hasDevice('update_player_type')) return
    this.removeElement()
    this.player_type = player_type
    ZvrtcLogger.log(
      'update_player_type : ',
      player_type,
      ', element_id : ',
      element_id,
      ', style : ',
      style,
    )
    this.play(element_id, style)
  }

  /** The player goes on with the media that the stream has now. */
  update_player_src(): void {
    if (!this.player) return
    this.player.srcObject = this.media_stream
    ZvrtcLogger.log('stream_id : ', this.stream_id, ' update player src : ', this.media_stream)
    this.report(', update player src is called')
  }

  createElement(element_id?: string, style?: PlayerStyle): void {
    if (!this.hasDevice('createElement')) return
    const { stream_id, media_stream: media } = this
    ZvrtcLogger.log('createElement : ', element_id, style, stream_id)
    const isVideo = this.player_type === RTC_PLAYER_TYPE.VIDEO_PLAYER
    const kind = isVideo ? 'video' : 'audio'
    ZvrtcLogger.log('is_create_audio_player, player_type : ', this.player_type)
    ZvrtcLogger.log(`is_create_audio_player, create ${kind} player`)
    const container = isVideo || this.is_player_display ? containerOf(element_id) : document.body
    if (isVideo && !container) return
    ZvrtcLogger.log(
      `start create ${kind} player, element_id : `,
      element_id,
      ', stream_id : ',
      stream_id,
    )
    endPlayer(this.player)
    this.player = isVideo
      ? createVideoPlayer({ stream_id, media }, style)
      : createAudioPlayer({ stream_id, media }, this.is_player_display)
    ZvrtcLogger.log('player srcObject : ', media)
    if (this.player.parentElement) container?.append(this.player.parentElement)
  }

  /** The player itself stays, and can be heard again. */
  removeElement(): void {
    if (!this.hasDevice('removeElement')) return
    ZvrtcLogger.log('removeElement streamid : ', this.stream_id)
    this.player?.parentElement?.remove()
  }

  /** From 0 to 100. */
  setAudioVolume(volume: number): void {
    if (!this.hasDevice('setAudioVolume')) return
    const { stream_id } = this
    ZvrtcLogger.log('setAudioVolume is called, stream_id : ', stream_id, ', volume : ', volume)
    if (this.isOwnVoice() && volume > 0) {
      ZvrtcLogger.log('publish stream do not setAudioVolume')
      return
    }
    this.report(`, zvrtc stream setAudioVolume is called, volume : ${volume}`)
    if (!(volume >= 0 && volume <= 100)) return
    this.#volume = volume / 100
    if (!this.player) return
    ZvrtcLogger.log(
      'setAudioVolume is called, stream_id : ',
      stream_id,
      ', volume_level : ',
      this.#volume,
    )
    this.player.volume = this.#volume
  }

  /** Answers -1 where there is nothing to switch, else 0 at once. */
  setAudioOutputDeviceId(deviceId: string): number {
    if (this.is_publisher || !deviceId) return -1
    ZvrtcLogger.log('setAudioOutputDevice audio_output : ', deviceId)
    return this.player && attachSinkId(this.player, deviceId) ? 0 : -1
  }

  muteAudio(): void {
    if (!this.hasDevice('muteAudio')) return
    ZvrtcLogger.log('muteAudio')
    this.is_muted = true
    this.report(', mute audio is called', LogNameCode.L_CODE_MUTE)
    this.updateAudioImpl()
  }

  unmuteAudio(): void {
    if (!this.hasDevice('unmuteAudio')) return
    ZvrtcLogger.log('unmuteAudio')
    this.is_muted = false
    this.#unmute_start_time = Math.floor(Date.now() / 1000)
    this.report(', unmute audio is called', LogNameCode.L_CODE_UNMUTE)
    this.updateAudioImpl()
  }

  /** Muted tracks carry silence. */
  protected updateAudioImpl(): void {
    this.#restMeter()
    const tracks = this.media_stream?.getAudioTracks()
    if (!tracks) return
    ZvrtcLogger.log('audio_tracks : ', tracks)
    for (const track of tracks) track.enabled = !this.is_muted
  }

  /** How loud the stream is now. It has one reader, since its energy starts anew with each reading. */
  getVolume(): StreamVolume | null {
    const meter = this.#init_sound_meter()
    if (!meter) return null
    const volume = meter.get_volume()
    const rounded = (value: number) => Math.round(Math.sqrt(value) * 100) / 100
    return {
      ...volume,
      instant: rounded(volume.instant),
      slow: rounded(volume.slow),
      uid: this.info?.publish_user_id,
    }
  }

  /** Of the media that the stream has now. */
  #init_sound_meter(): SoundMeter | null {
    const media = this.media_stream
    if (this.#meter?.media === media) return this.#meter?.sound ?? null
    this.#endMeter()
    if (!media) return null
    try {
      const context = new AudioContext()
      this.#meter = { context, sound: new SoundMeter(context), media }
    } catch (error) {
      ZvrtcLogger.log('create audio context failed : ', error)
      return null
    }
    ZvrtcLogger.log('init sound meter, media_stream ： ', media)
    this.#meter.sound.init(media, this.biz_type, this.#volume_threshold, () => {})
    this.#restMeter()
    return this.#meter.sound
  }

  /** Silence needs no measuring, which costs as much as a voice. */
  #restMeter() {
    // Only there a reading takes the level away: elsewhere the last one would stay.
    const isAudioChannel = this.biz_type === BizType.BIZ_TYPE_AUDIO_CHANNEL
    if (this.is_muted && isAudioChannel) this.#meter?.context.suspend()
    else this.#meter?.context.resume()
  }

  #endMeter() {
    this.#meter?.sound.stop()
    this.#meter?.context.close()
    this.#meter = null
  }

  protected endPlaying(): void {
    this.#is_playing = false
    this.removeElement()
    endPlayer(this.player)
    this.player = null
    this.#endMeter()
  }

  /** In the audio channel nobody hears himself. */
  protected isOwnVoice(): boolean {
    return this.is_publisher && this.biz_type === BizType.BIZ_TYPE_AUDIO_CHANNEL
  }

  protected hasDevice(operation: string): boolean {
    const hasOne = this.is_publisher
      ? this.audioinput_found || !!this.media_stream
      : this.audiooutput_found
    if (!hasOne) ZvrtcLogger.log(`${operation} failed : ${this.neededDevice} not found`)
    return hasOne
  }

  protected get neededDevice(): string {
    return this.is_publisher ? 'audiointput' : 'audiooutput'
  }

  protected report(text: string, code?: LogNameCode, level?: LogLevel): void {
    const base = this.stream_id === null ? '' : `stream_id : ${this.stream_id}`
    LogReporterApi.report_log(base + text, code, level)
  }
}

function containerOf(element_id: string | undefined): HTMLElement | null {
  if (!element_id) {
    ZvrtcLogger.log('element_id invalid : ', element_id)
    return null
  }
  const container = document.getElementById(element_id)
  if (!container) ZvrtcLogger.log('get playerContainer failed : ', element_id)
  return container
}
