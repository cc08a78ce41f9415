import { randomInt } from 'es-toolkit'

interface DelayedRun {
  /** A later run of the same type takes the place of this one. */
  type: string
  fn: () => void
  /** Milliseconds. Without it the delay is random, so that clients don't all ask the server at once. */
  time?: number
  /** Shortest random delay, and how much longer it may be, both in seconds. */
  minTime?: number
  maxTime?: number
}

/** Runs that wait, at most one of each type. */
export class DelayedRuns {
  readonly #delayTimer = new Map<string, ReturnType<typeof setTimeout>>()

  delayRun({ type, fn, time, minTime, maxTime }: DelayedRun): void {
    clearTimeout(this.#delayTimer.get(type))
    const run = () => {
      this.#delayTimer.delete(type)
      fn()
    }
    this.#delayTimer.set(type, setTimeout(run, time || createRandom(minTime, maxTime)))
  }

  clearDelayTimer(): void {
    for (const timer of this.#delayTimer.values()) clearTimeout(timer)
    this.#delayTimer.clear()
  }
}

/** Milliseconds between `min` seconds and `span` seconds more. */
const createRandom = (min = 1, span = 10) => randomInt(min * 1000, (min + span) * 1000)
