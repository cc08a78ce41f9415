import { readFileSync, renameSync, writeFileSync } from 'node:fs'

/**
 * Values by key in one JSON file, read at the first use. It is written by hand because the start
 * waits for it, and the ready-made store takes longer to load than the rest of the host.
 */
export class KeyValueStore<Values extends object> {
  readonly #path: () => string
  readonly #defaults: Values
  #values: Values | undefined

  constructor(path: () => string, defaults: Values) {
    this.#path = path
    this.#defaults = defaults
  }

  get<Key extends keyof Values>(key: Key): Values[Key] {
    this.#values ??= this.#read()
    return this.#values[key]
  }

  /** The value is on the disk when this returns, whole or not at all. */
  set<Key extends keyof Values>(key: Key, value: Values[Key]): void {
    this.#values = { ...(this.#values ?? this.#read()), [key]: value }
    const path = this.#path()
    const unfinished = `${path}.new`
    writeFileSync(unfinished, JSON.stringify(this.#values), { mode: 0o600, flush: true })
    renameSync(unfinished, path)
  }

  #read(): Values {
    try {
      return { ...this.#defaults, ...JSON.parse(readFileSync(this.#path(), 'utf8')) }
    } catch {
      // Missing at the first start. A broken file costs a new sign-in, not the start.
      return this.#defaults
    }
  }
}
