interface Entry {
  key: string
  applyFunc: () => unknown
  params: unknown
  then?: ((result: never) => unknown) | undefined
}

/**
 * Runs asynchronous tasks one at a time, in the order in which they were added.
 * @offered
 */
export class TaskQueue {
  readonly #waiting = new Map<string, Entry>()
  #length = 0
  #current: Entry | undefined
  #timer: ReturnType<typeof setTimeout> | undefined

  /**
   * `applyFunc` gives the task when its turn comes; anything but a function is skipped then. Answers
   * the key by which the task can be taken out again.
   */
  add<Params, Result>(
    applyFunc: () => ((params: Params) => Result | Promise<Result>) | undefined,
    then?: (result: Result) => unknown,
    params?: Params,
  ): string | undefined {
    if (typeof applyFunc !== 'function') return undefined
    const key = `key-${this.#length++}`
    this.#waiting.set(key, { key, applyFunc, then, params })
    this.#schedule()
    return key
  }

  /**
   * Answers false for a task that runs or is gone.
   * @offered
   */
  del(key: string): boolean {
    return this.#waiting.delete(key)
  }

  /** A running task ends undisturbed, and what is added now still waits for it. */
  clear(): void {
    this.#waiting.clear()
    this.#length = 0
  }

  #schedule() {
    clearTimeout(this.#timer)
    this.#timer = setTimeout(() => this.#runNext())
  }

  async #runNext() {
    const [entry] = this.#waiting.values()
    if (this.#current || !entry) return
    this.#waiting.delete(entry.key)
    this.#current = entry
    try {
      const task = entry.applyFunc()
      if (typeof task === 'function') {
        const result = await task(entry.params)
        await entry.then?.(result as never)
      }
    } catch (error) {
      console.warn('error', error)
    }
    this.#current = undefined
    this.#schedule()
  }
}
