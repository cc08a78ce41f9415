import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'

/**
 * Values by key in one JSON file, read at the first use. Written by hand because the start waits
 * for it: the ready-made stores load a schema validator first, which alone takes 30 ms.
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

  /** The value is on the disk when this returns. */
  set<Key extends keyof Values>(key: Key, value: Values[Key]): void {
    this.#values = { ...(this.#values ?? this.#read()), [key]: value }
    const path = this.#path()
    const text = JSON.stringify(this.#values)
    const options = { mode: 0o600, flush: true }
    writeFileSync(`${path}.new`, text, options)
    try {
      renameSync(`${path}.new`, path)
    } catch {
      // Windows refuses this while a virus scanner reads the file, but lets others write to it.
      writeFileSync(path, text, options)
    }
  }

  /** Works on a full disk as well, where the other values may go with it. */
  forget(key: keyof Values): void {
    try {
      this.set(key, this.#defaults[key])
    } catch {
      rmSync(`${this.#path()}.new`, { force: true })
      rmSync(this.#path(), { force: true })
    }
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
