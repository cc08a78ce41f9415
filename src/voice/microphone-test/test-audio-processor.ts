import { LevelMeter } from './level-meter'

/** Of the scope that audio worklets run in, which TypeScript doesn't know. */
declare const sampleRate: number
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void

/** Tells the page how loud its input is. */
class TestAudioProcessor extends AudioWorkletProcessor {
  readonly #meter = new LevelMeter(sampleRate)

  constructor() {
    super()
    this.port.onmessage = ({ data }) => this.#meter.setInterval(data?.updateIntervalInMS)
  }

  process([input]: Float32Array[][]): boolean {
    const [samples] = input ?? []
    if (samples && this.#meter.take(samples)) this.port.postMessage({ volume: this.#meter.volume })
    return true
  }
}

registerProcessor('test-audio-processor', TestAudioProcessor)
