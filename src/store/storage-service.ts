import { PageDatabase } from './page-database'

interface StoredRecord {
  /** Whole seconds since 1970. Without it the record never expires. */
  expiredAt?: number | undefined
  value: unknown
}

/** A value and what went wrong. Storage never fails towards its callers, who go on with a default. */
type Answer<Value> = [value: Value, error?: unknown]

/** The one part of each record. */
const TEXT = ''

/** What the page keeps on disk for a limited time, apart from its store. */
export class StorageService {
  readonly #records = new PageDatabase({ name: 'zv-channel-storage', version: 1, store: 'local' })

  /** Without a lifetime, in seconds, the value stays until it is removed. */
  async setItem<Value>(
    key: string,
    value: Value,
    lifetime?: number,
  ): Promise<Answer<Value | undefined>> {
    const expiredAt = lifetime === undefined ? undefined : now() + lifetime
    try {
      const record: StoredRecord = { expiredAt, value }
      await this.#records.update(key, new Map([[TEXT, JSON.stringify(record)]]))
      return [value]
    } catch (error) {
      return [undefined, error]
    }
  }

  async getItem<Value>(key: string, defaultValue: Value): Promise<Answer<Value>> {
    try {
      const [text] = await this.#records.read(key)
      const record: StoredRecord | undefined = text && JSON.parse(text)
      if (record?.expiredAt !== undefined && record.expiredAt <= now()) {
        await this.removeItem(key)
        return [defaultValue, new Error('缓存已过期')]
      }
      return [(record?.value as Value | undefined) ?? defaultValue]
    } catch (error) {
      return [defaultValue, error]
    }
  }

  async removeItem(key: string): Promise<void> {
    await this.#records.update(key, new Map([[TEXT, null]])).catch(() => {})
  }

  /** @offered */
  async clear(): Promise<void> {
    await this.#records.clear().catch(() => {})
  }
}

const now = () => Math.floor(Date.now() / 1000)
