import { delay } from 'es-toolkit'
import localforage from 'localforage'

const database = localforage.createInstance({
  name: 'zv-channel-store',
  storeName: 'store-storage',
  version: 2,
  size: 200 * 1024 * 1024,
})

/** Writing a record may take one part in so many of the page's time. */
const TIME_SHARE = 50

/** States that aren't written yet, and for how long their records wait, by record key. */
const waiting = new Map<string, object>()
const pauses = new Map<string, number>()

/**
 * The page's database, with one record for each persisted slice. Small records are written at once.
 * Large ones, as the cache of users, would hold the page up at every change: they wait until it is
 * worth it.
 */
export const storeStorage = {
  async getItem(key: string): Promise<object | undefined> {
    const text = await database.getItem<string>(key)
    return text ? JSON.parse(text) : undefined
  },

  async setItem(key: string, state: object): Promise<void> {
    const isWaiting = waiting.has(key)
    // A copy, because the persistence layer goes on collecting changes in this record.
    waiting.set(key, { ...state })
    if (isWaiting) return
    await delay(pauses.get(key) ?? 0)
    const latest = waiting.get(key)
    waiting.delete(key)
    const start = performance.now()
    const written = database.setItem(key, JSON.stringify(latest))
    pauses.set(key, (performance.now() - start) * TIME_SHARE)
    await written
  },

  removeItem: (key: string) => database.removeItem(key),
}
