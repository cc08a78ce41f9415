import { BizType } from '#common/voice/signalling/schema.js'
import { ZvrtcLogger } from '../logger'
import { measureEnergy, measureLoudness, type SoundLevels } from './levels'

export interface MeterVolume extends SoundLevels {
  /** `energy` is 0 below the threshold, this one isn't. */
  origin_energy: number
}

const FRAMES = 2048
/** Every second buffer tells enough. */
const CALCULATION_INTERVAL = 2

/** Measures the sound of one stream, in the audio channel its energy and elsewhere its loudness. */
export class SoundMeter {
  readonly #levels: SoundLevels = { instant: 0, slow: 0, clip: 0, db: 0, energy: 0 }
  /** A worklet would need a file that every page serves from its own origin. */
  readonly #script: ScriptProcessorNode
  #mic: MediaStreamAudioSourceNode | null = null
  #volume_threshold = 42
  #is_inited = false

  constructor(private readonly context: AudioContext) {
    this.#script = context.createScriptProcessor(FRAMES, 1, 1)
  }

  /** Acts once. The callback gets null, or the error of a stream that can't be measured. */
  init(
    media: MediaStream,
    biz_type: number | undefined,
    volume_threshold: number,
    callback: (error: unknown) => void,
  ): void {
    if (this.#is_inited) return
    this.#is_inited = true
    this.#volume_threshold = volume_threshold
    ZvrtcLogger.log('SoundMeter biz_type : ', biz_type, 'volume_threshold : ', volume_threshold)
    const measure = biz_type === BizType.BIZ_TYPE_AUDIO_CHANNEL ? measureEnergy : measureLoudness
    let count = 0
    this.#script.onaudioprocess = ({ inputBuffer }) => {
      count++
      if (count % CALCULATION_INTERVAL === 0) measure(inputBuffer.getChannelData(0), this.#levels)
    }
    try {
      this.#mic = this.context.createMediaStreamSource(media)
      this.#mic.connect(this.#script)
      // Without an output nothing is processed. What goes there is silence.
      this.#script.connect(this.context.destination)
    } catch (error) {
      ZvrtcLogger.log('connect_to_source failed, err : ', error)
      callback(error)
      return
    }
    callback(null)
  }

  /** The energy starts anew with each reading, so a meter has one reader. */
  get_volume(): MeterVolume {
    const { energy } = this.#levels
    const volume = {
      ...this.#levels,
      energy: energy < this.#volume_threshold ? 0 : energy,
      origin_energy: energy,
    }
    this.#levels.energy = 0
    return volume
  }

  stop(): void {
    this.#mic?.disconnect()
    this.#script.disconnect()
  }
}
