import { runEvery } from '../timing'

/** What a client does again and again, or later, until it ends. */
export class Timers {
  readonly #ends = new Map<string, () => void>()

  /** Takes the place of the one of this name. */
  every(name: string, period: number, job: () => void): void {
    this.#replace(name, runEvery(period, job))
  }

  once(name: string, delay: number, job: () => void): void {
    const timer = setTimeout(job, delay)
    this.#replace(name, () => clearTimeout(timer))
  }

  #replace(name: string, end: () => void) {
    this.#ends.get(name)?.()
    this.#ends.set(name, end)
  }

  end(): void {
    for (const end of this.#ends.values()) end()
    this.#ends.clear()
  }
}
