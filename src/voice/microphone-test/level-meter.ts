const DECAY = 0.8

/** A level that rises at once and falls slowly, so that the eye can follow it. */
export class LevelMeter {
  volume = 0
  #interval = 25
  /** In frames, until the level is to be told again. */
  #countdown = 25

  constructor(private readonly sampleRate: number) {}

  setInterval(milliseconds?: number): void {
    if (milliseconds) this.#interval = milliseconds
  }

  /** Whether the level is to be told now. */
  take(samples: ArrayLike<number>): boolean {
    let sum = 0
    for (let index = 0; index < samples.length; index++) sum += (samples[index] ?? 0) ** 2
    this.volume = Math.max(Math.sqrt(sum / samples.length), this.volume * DECAY)
    this.#countdown -= samples.length
    if (this.#countdown >= 0) return false
    this.#countdown += (this.#interval / 1000) * this.sampleRate
    return true
  }
}
