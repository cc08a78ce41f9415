/** Values that answer again for a while. */
export class KeptValues<Value> {
  readonly #entries = new Map<string, { value: Value; until: number }>()

  get(key: string): Value | undefined {
    const entry = this.#entries.get(key)
    return entry && Date.now() < entry.until ? entry.value : undefined
  }

  /** For so many milliseconds, or for as long as the page lives. */
  set(key: string, value: Value, timeout = Number.POSITIVE_INFINITY): Value {
    this.#entries.set(key, { value, until: Date.now() + timeout })
    return value
  }

  delete(key: string): void {
    this.#entries.delete(key)
  }
}
