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

/** What isn't written yet, and for how long the next states of records wait, by record key. */
const waiting = new Map<string, { state: object; written: Promise<void> }>()
const pauses = new Map<string, number>()
let haste = new AbortController()

async function write(key: string): Promise<void> {
  await delay(pauses.get(key) ?? 0, { signal: haste.signal }).catch(() => {})
  const latest = waiting.get(key)?.state
  waiting.delete(key)
  const start = performance.now()
  const written = database.setItem(key, JSON.stringify(latest))
  pauses.set(key, (performance.now() - start) * TIME_SHARE)
  await written
}

/**
 * The page's database, with one record for each persisted slice. Small records are written at once.
 * Large ones, as the cache of users, would hold the page up at every change: they wait until it is
 * worth it, or until there is no more time.
 */
export const storeStorage = {
  async getItem(key: string): Promise<object | undefined> {
    const text = await database.getItem<string>(key)
    return text ? JSON.parse(text) : undefined
  },

  /** Completes once this state, or a later one, is written. */
  setItem(key: string, state: object): Promise<void> {
    // A copy, because the persistence layer goes on collecting changes in this record.
    const record = { state: { ...state }, written: waiting.get(key)?.written ?? write(key) }
    waiting.set(key, record)
    return record.written
  },

  removeItem: (key: string) => database.removeItem(key),

  /** Nothing that waits now waits any longer. */
  hurry() {
    haste.abort()
    haste = new AbortController()
  },
}
