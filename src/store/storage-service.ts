import localforage from 'localforage'

interface StoredRecord {
  /** Whole seconds since 1970. Without it the record never expires. */
  expiredAt?: number | undefined
  value: unknown
}

/** A value and what went wrong. Storage never fails towards its callers, who go on with a default. */
type Answer<Value> = [value: Value, error?: unknown]

/** What the page keeps on disk for a limited time, apart from its store. */
export class StorageService {
  readonly #area = localforage.createInstance({
    name: 'zv-channel-storage',
    storeName: 'local',
    driver: [localforage.INDEXEDDB, localforage.LOCALSTORAGE],
    version: 1,
    size: 209_715_200,
  })

  /** Without a lifetime, in seconds, the value stays until it is removed. */
  async setItem<Value>(
    key: string,
    value: Value,
    lifetime?: number,
  ): Promise<Answer<Value | undefined>> {
    const expiredAt = lifetime === undefined ? undefined : now() + lifetime
    try {
      await this.#area.setItem<StoredRecord>(key, { expiredAt, value })
      return [value]
    } catch (error) {
      return [undefined, error]
    }
  }

  async getItem<Value>(key: string, defaultValue: Value): Promise<Answer<Value>> {
    try {
      const record = await this.#area.getItem<StoredRecord>(key)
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
    await this.#area.removeItem(key).catch(() => {})
  }

  async clear(): Promise<void> {
    await this.#area.clear().catch(() => {})
  }
}

const now = () => Math.floor(Date.now() / 1000)
