/** Values that count for a while. */
export class ShortLived<Value> {
  #entries = new Map<string, { value: Value; until: number }>()

  constructor(private seconds: number) {}

  set(key: string, value: Value): void {
    for (const [known, { until }] of this.#entries) {
      if (until <= Date.now()) this.#entries.delete(known)
    }
    this.#entries.set(key, { value, until: Date.now() + this.seconds * 1000 })
  }

  get(key: string): Value | undefined {
    const entry = this.#entries.get(key)
    return entry && entry.until > Date.now() ? entry.value : undefined
  }

  /** Gives the value for the last time. */
  take(key: string): Value | undefined {
    const value = this.get(key)
    this.#entries.delete(key)
    return value
  }

  clear(): void {
    this.#entries.clear()
  }
}
