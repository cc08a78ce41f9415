import { isEqual } from 'es-toolkit'

/**
 * What the microphone hears, as loud as its user wants. Device, volume and processing change without
 * a new stream, and the device is in use only while it is wanted.
 */
export class Microphone {
  readonly #context = new AudioContext()
  readonly #gain = new GainNode(this.#context)
  readonly #output = new MediaStreamAudioDestinationNode(this.#context)
  readonly #hasEnded: () => void
  #wanted: MediaTrackConstraints | undefined
  #captured: MediaTrackConstraints | undefined
  #release = () => {}
  /** One capture after the other, so that the newest wish stays. */
  #capturing: Promise<void> = Promise.resolve()

  /** Is told where the device has ended by itself. */
  constructor(hasEnded: () => void) {
    this.#hasEnded = hasEnded
    this.#gain.connect(this.#output)
    this.#context.suspend()
  }

  get media(): MediaStream {
    return this.#output.stream
  }

  /** 100 leaves it as it is. */
  setVolume(volume: number) {
    this.#gain.gain.value = volume / 100
  }

  /** Without constraints it lets the device go. */
  capture(constraints?: MediaTrackConstraints): Promise<void> {
    this.#wanted = constraints
    const capturing = this.#capturing.then(() => this.#follow())
    this.#capturing = capturing.catch(() => {})
    return capturing
  }

  /** The next capture begins anew, even where its constraints are the same. */
  letGo() {
    this.#capturing = this.#capturing.then(() => {
      this.#release()
      this.#captured = undefined
    })
  }

  async #follow() {
    const wanted = this.#wanted
    if (isEqual(wanted, this.#captured)) return
    const media = wanted && (await navigator.mediaDevices.getUserMedia({ audio: wanted }))
    this.#release()
    this.#captured = wanted
    if (!media) {
      await this.#context.suspend()
      return
    }
    for (const track of media.getTracks()) {
      track.addEventListener('ended', () => {
        this.#captured = undefined
        this.#hasEnded()
      })
    }
    await this.#context.resume()
    const source = new MediaStreamAudioSourceNode(this.#context, { mediaStream: media })
    source.connect(this.#gain)
    this.#release = () => {
      this.#release = () => {}
      source.disconnect()
      for (const track of media.getTracks()) track.stop()
    }
  }
}
