const [requestTick, cancelTick] =
  'requestAnimationFrame' in globalThis
    ? [requestAnimationFrame.bind(globalThis), cancelAnimationFrame.bind(globalThis)]
    : [(tick: () => void) => Number(setTimeout(tick, 16)), clearTimeout]

/** The clock of an animation: tells with every refresh of the screen which frame it is time for. */
export class Ticker {
  /** The first and the last frame. */
  startTime = 0
  endTime = 0
  /** Of one round, in ms. */
  duration = 0
  loops = 1
  onUpdate?: (passTime: number) => void
  onComleteHandler?: () => void
  #isRunning = false
  #isReverse = false
  #startedAt = 0
  #fraction = 0
  #nextTick = 0

  get passTime(): number {
    return this.startTime + (this.endTime - this.startTime) * this.#fraction
  }

  start(fromFrame?: number): void {
    this.#begin(false, fromFrame)
  }

  reverse(fromFrame?: number): void {
    this.#begin(true, fromFrame === undefined ? undefined : 1 - fromFrame)
  }

  stop(): void {
    this.#isRunning = false
    cancelTick(this.#nextTick)
  }

  #begin(isReverse: boolean, offset = 0): void {
    this.stop()
    this.#isRunning = true
    this.#isReverse = isReverse
    const span = this.endTime - this.startTime || 1
    this.#startedAt = performance.now() - (offset / span) * this.duration
    this.#fraction = 0
    this.#tick()
  }

  readonly #tick = (): void => {
    if (!this.#isRunning) return
    const elapsed = performance.now() - this.#startedAt
    const isOver = elapsed >= this.duration * this.loops
    if (!isOver) {
      const rounds = elapsed / this.duration
      const part = rounds - Math.floor(rounds)
      this.#fraction = this.#isReverse ? 1 - part : part
    }
    this.onUpdate?.(this.passTime)
    // The handler may have stopped the clock.
    if (!this.#isRunning) return
    if (isOver) {
      this.stop()
      this.onComleteHandler?.()
    } else this.#nextTick = requestTick(this.#tick)
  }
}
