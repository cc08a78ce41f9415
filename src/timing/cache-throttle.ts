interface Settings<Id> {
  /** Milliseconds from the first id to the delivery. */
  delay: number
  callback: (ids: Id[]) => void
  /** Delivers the first ids at once as well. */
  leading: boolean
}

/** Gathers ids for a while and hands them over together, each once. */
export class CacheThrottle<Id = number> {
  readonly #setting: Settings<Id>
  #cacheData = new Set<Id>()
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(setting: Partial<Settings<Id>> = {}) {
    this.#setting = { delay: 1000, callback: () => {}, leading: false, ...setting }
  }

  add(id: Id): void {
    this.addList([id])
  }

  addList(ids: readonly Id[]): void {
    for (const id of ids) this.#cacheData.add(id)
    if (this.#timer !== undefined) return
    if (this.#setting.leading) this.#deliver()
    this.#timer = setTimeout(() => {
      this.#timer = undefined
      this.#deliver()
    }, this.#setting.delay)
  }

  /**
   * Drops what is gathered.
   * @offered
   */
  end(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    this.#cacheData.clear()
  }

  #deliver() {
    const ids = [...this.#cacheData]
    this.#cacheData.clear()
    this.#setting.callback(ids)
  }
}
