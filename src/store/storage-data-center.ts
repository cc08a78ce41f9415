import { GSON, parseJson } from '../text/json'
import { getUnixTimestamp } from '../text/times'

interface StorageConfig {
  /** Put in front of every key that doesn't begin with it. */
  prefix: string
  /** Values in session storage have no expiry. */
  storage: 'localStorage' | 'sessionStorage'
  life: {
    enable: boolean
    /** Seconds between two purges of what has expired. */
    interval: number
    /** When records without an expiry of their own expire, in seconds since 1970. */
    expires: number
  }
}

type StorageOptions = Partial<
  Omit<StorageConfig, 'life'> & { life: Partial<StorageConfig['life']> }
>

/** How a value rests in local storage. Both times are in milliseconds since 1970. */
interface StoredRecord {
  c: number
  e: number
  /** The value as JSON. */
  v: string
  r: 1
}

interface StoredItem {
  key: string
  /** JSON for a record, the value itself for what other code has stored. */
  value: unknown
  expires: number
}

const END_OF_9999 = 253_402_300_799

/** A storage area of the page whose values may expire. */
export class StorageDataCenter {
  readonly config: StorageConfig
  /** Absent where the area can't be used. Every operation does nothing then. */
  readonly storageInstance: Storage | undefined
  #lifeTimer: ReturnType<typeof setInterval> | undefined

  constructor({ prefix = 'zv_', storage = 'localStorage', life }: StorageOptions = {}) {
    const defaultLife = { enable: true, interval: 10, expires: END_OF_9999 }
    this.config = { prefix, storage, life: { ...defaultLife, ...life } }
    this.storageInstance = openStorage(storage)
    if (!this.storageInstance) console.error(`${storage} is not supported.`)
    else if (this.config.life.enable) this.life(true)
  }

  get length(): number {
    return this.storageInstance?.length ?? 0
  }

  /** `expires` is a date or a number of seconds from now. Answers whether the value is stored. */
  set(key: string, value: unknown, expires?: number | string | Date): boolean {
    const fullKey = this.makeKey(key)
    if (!fullKey || !this.storageInstance) return false
    if (value === undefined || value === null) {
      this.remove(fullKey)
      return true
    }
    const item = this.config.storage === 'sessionStorage' ? value : this.makeValue(value, expires)
    if (item === undefined) return false
    try {
      this.storageInstance.setItem(fullKey, JSON.stringify(item))
      return true
    } catch (error) {
      const removed = isQuotaError(error) ? this.removeExpiredItems() : []
      if (removed.length > 0) {
        const keys = `'[${removed.join(',')}]'`
        console.warn(
          `Quota exceeded! delete all expires items ${keys} and try execute 'set' method again!`,
        )
        return this.set(key, value, expires)
      }
      console.error(error)
      return false
    }
  }

  /** Null where there is nothing, or nothing any more. With `raw` a record comes as it is stored. */
  get(key: string, raw = false, testsExpiry = true): unknown {
    const fullKey = this.makeKey(key)
    const item = fullKey ? parseJson(this.storageInstance?.getItem(fullKey)) : undefined
    if (this.config.storage === 'sessionStorage' || !this.isMakeValue(item)) return item ?? null
    if (testsExpiry && this.isItemExpired(item.e)) {
      this.remove(fullKey)
      return null
    }
    return raw ? item : GSON.parse(item.v)
  }

  key(index: number): string {
    return this.storageInstance?.key(index) ?? ''
  }

  remove(keys: string | readonly string[]): void {
    for (const key of [keys].flat()) {
      const fullKey = this.makeKey(key)
      if (fullKey) this.storageInstance?.removeItem(fullKey)
    }
  }

  /**
   * Empties the whole area, keys without the prefix too.
   * @offered
   */
  clear(): void {
    this.storageInstance?.clear()
  }

  /**
   * Walks the items with the prefix until the action answers false. It may remove them.
   * @offered
   */
  each(action: (item: StoredItem) => unknown): void {
    if (typeof action !== 'function') {
      console.error('Expected action to be a function.')
      return
    }
    for (const key of this.#ownKeys()) {
      const item = this.get(key, true)
      const { v: value, e: expires } = this.isMakeValue(item)
        ? item
        : { v: item, e: this.config.life.expires * 1000 }
      if (action({ key: key.slice(this.config.prefix.length), value, expires }) === false) return
    }
  }

  /** Answers the keys of what it removed. */
  removeExpiredItems(): string[] {
    if (!this.config.life.enable) return []
    const expired = this.#ownKeys().filter((key) => {
      const item = this.get(key, true, false)
      return this.isMakeValue(item) && item.e && this.isItemExpired(item.e)
    })
    this.remove(expired)
    return expired
  }

  /** Starts or ends the regular purge. */
  life(on: boolean): void {
    clearInterval(this.#lifeTimer)
    if (!on) return
    if (!this.config.life.enable) {
      console.warn("Can't start life, config is wrong.")
      return
    }
    this.removeExpiredItems()
    this.#lifeTimer = setInterval(() => this.removeExpiredItems(), this.config.life.interval * 1000)
  }

  makeKey(key: string): string {
    if (typeof key !== 'string' || !key) {
      console.error(`'${key}' is used as a key, but not a valid string.`)
      return ''
    }
    return this.isMakeKey(key) ? key : this.config.prefix + key
  }

  makeValue(value: unknown, expires?: number | string | Date): StoredRecord | undefined {
    const now = getUnixTimestamp()
    const end = this.#secondsOfExpiry(expires, now)
    if (!end) {
      console.error("The 'expires' parameter cannot be converted to a valid Date instance.")
      return undefined
    }
    return { c: now * 1000, e: end * 1000, v: JSON.stringify(value), r: 1 }
  }

  isMakeKey(key: unknown): boolean {
    return typeof key === 'string' && key.startsWith(this.config.prefix)
  }

  isMakeValue(item: unknown): item is StoredRecord {
    return (
      typeof item === 'object' &&
      item !== null &&
      Object.hasOwn(item, 'e') &&
      Object.hasOwn(item, 'v')
    )
  }

  isItemExpired(expiry: number): boolean {
    return getUnixTimestamp() * 1000 >= expiry
  }

  #secondsOfExpiry(expires: number | string | Date | undefined, now: number): number {
    if (expires === undefined || expires === Number.POSITIVE_INFINITY)
      return this.config.life.expires
    return typeof expires === 'number' ? now + expires : getUnixTimestamp(expires)
  }

  /** A copy, since walking the area while items go would skip some. */
  #ownKeys(): string[] {
    return Array.from({ length: this.length }, (_, index) => this.key(index)).filter((key) =>
      this.isMakeKey(key),
    )
  }
}

/** Where storage is switched off, touching the area throws. */
function openStorage(name: StorageConfig['storage']): Storage | undefined {
  try {
    return globalThis[name]
  } catch {
    return undefined
  }
}

const isQuotaError = (error: unknown) =>
  error instanceof DOMException && error.name === 'QuotaExceededError'
