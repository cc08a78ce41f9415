import { randomInt } from 'es-toolkit'
import { downloadImage, handleSrc } from '../files/save-picture'
import { downloadExcel, uploadExcel } from '../files/spreadsheets'
import { defaultLogger } from '../log/page-log'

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

/**
 * Runs that wait, at most one of each type, and what saves and chooses files.
 * @offered
 */
export class CommonUtilsServices {
  readonly #delayTimer = new Map<string, ReturnType<typeof setTimeout>>()

  handleSrc = handleSrc
  downloadImage = downloadImage
  uploadExcel = uploadExcel
  downloadExcel = downloadExcel

  delayRun({ type, fn, time, minTime, maxTime }: DelayedRun): void {
    const delay = time || this.createRandom(minTime, maxTime)
    defaultLogger.debug('delayRun', type, delay)
    clearTimeout(this.#delayTimer.get(type))
    const run = () => {
      this.#delayTimer.delete(type)
      fn()
    }
    this.#delayTimer.set(type, setTimeout(run, delay))
  }

  /** @offered */
  clearDelayTimer(): void {
    for (const timer of this.#delayTimer.values()) clearTimeout(timer)
    this.#delayTimer.clear()
  }

  /** Milliseconds between `min` seconds and `span` seconds more. */
  createRandom(min = 1, span = 10): number {
    return randomInt(min * 1000, (min + span) * 1000)
  }
}
