import { BizType } from '#common/voice/signalling/schema.js'
import { ZvrtcLogger } from '../logger'
import { runEvery } from '../timing'
import { CallbackSlots } from './callbacks'
import type { PlayedStream, StreamVolume } from './played-stream'

export interface VadState {
  /** The user has been muted, and silent, for the whole window. */
  mute_state: boolean
  /** Somebody speaks. */
  vad: boolean
}

export interface AudioChannelVadState extends VadState {
  volume: StreamVolume | null
}

interface VadCallbacks {
  vad_state: (state: VadState) => void
  audio_channel_vad_state: (state: AudioChannelVadState) => void
}

type MeasuredStream = Pick<
  PlayedStream,
  'getVolume' | 'isMute' | 'getUnmuteStartTime' | 'set_volume_threshold'
>

/**
 * Tells whether the user speaks: in the audio channel with each sample, elsewhere once for a window
 * of samples.
 */
export class ZvrtcVadSate {
  readonly #callbacks = new CallbackSlots<VadCallbacks>()
  /** The samples of the window in which somebody spoke, the newest first. */
  #vad_states: boolean[] = []
  #current_count = 0
  #stop: (() => void) | undefined

  constructor(
    private readonly zvrtc_stream: MeasuredStream,
    /** A sample below it is silent. */
    private readonly volume_instant_threshold: number,
    private readonly volume_slow_threshold: number,
    /** Of the energy. */
    private readonly volume_threshold: number,
    /** In the audio channel milliseconds, elsewhere seconds. */
    private readonly detect_interval_second: number,
    /** The samples of a window. */
    private readonly detect_count: number,
    private readonly biz_type: number,
  ) {}

  on<Name extends keyof VadCallbacks>(name: Name, obj: unknown, cb: VadCallbacks[Name]): void {
    this.#callbacks.set(name, obj, cb)
  }

  start(): void {
    ZvrtcLogger.log(
      'vad param, volume_instant_threshold:',
      this.volume_instant_threshold,
      ', volume_slow_threshold:',
      this.volume_slow_threshold,
      ', volume_threshold:',
      this.volume_threshold,
      ', interval:',
      this.detect_interval_second,
      ', detect_count:',
      this.detect_count,
    )
    this.zvrtc_stream.set_volume_threshold(this.volume_threshold)
    this.#stop =
      this.biz_type === BizType.BIZ_TYPE_AUDIO_CHANNEL
        ? runEvery(this.detect_interval_second, () => this.#audio_channel_vad_detect())
        : runEvery(1000 * this.detect_interval_second, () => this.#vad_detect())
  }

  stop(): void {
    this.#stop?.()
    this.#stop = undefined
  }

  #vad_detect() {
    const volume = this.zvrtc_stream.getVolume()
    this.#vad_states.unshift(!volume || volume.instant >= this.volume_instant_threshold)
    this.#vad_states.length = Math.min(this.#vad_states.length, this.detect_count)
    this.#current_count++
    if (this.#current_count < this.detect_count) return
    this.#current_count = 0
    const vad = this.#vad_states.includes(true)
    const unmutedFor = Math.floor(Date.now() / 1000) - this.zvrtc_stream.getUnmuteStartTime()
    const mute_state =
      !vad &&
      this.zvrtc_stream.isMute() &&
      unmutedFor > this.detect_count * this.detect_interval_second
    this.#callbacks.call('vad_state', { mute_state, vad })
  }

  #audio_channel_vad_detect() {
    const volume = this.zvrtc_stream.getVolume()
    this.#callbacks.call('audio_channel_vad_state', {
      mute_state: this.zvrtc_stream.isMute(),
      vad: volume?.energy !== 0,
      volume,
    })
  }
}
