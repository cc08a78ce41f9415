import { delay, withTimeout } from 'es-toolkit'
import localforage from 'localforage'
import { defaultLogger } from '../log/page-log'
import { openCommittedWrites, writeCommitted } from './committed-writes'

const NAME = 'zv-channel-store'
const RECORDS = 'store-storage'

const database = localforage.createInstance({
  name: NAME,
  storeName: RECORDS,
  version: 2,
  size: 200 * 1024 * 1024,
})

/** The page doesn't wait longer for what a busy disk has of a slice. */
const PATIENCE = 20_000
/** Their slices have begun without them, and may not take their place. */
const unread = new Set<string>()

/** Writing a record may take one part in so many of the page's time. */
const TIME_SHARE = 50

/** States that aren't on the disk yet, by record key. */
const unsaved = new Map<string, object>()
/** Writes that wait to begin and will take the newest state, and for how long those after them wait. */
const planned = new Map<string, Promise<void>>()
const pauses = new Map<string, number>()
let haste = new AbortController()

async function write(key: string): Promise<void> {
  await delay(pauses.get(key) ?? 0, { signal: haste.signal }).catch(() => {})
  planned.delete(key)
  const latest = unsaved.get(key)
  const start = performance.now()
  const text = JSON.stringify(latest)
  const written = writeCommitted(RECORDS, [[key, text]]) ?? database.setItem(key, text)
  pauses.set(key, (performance.now() - start) * TIME_SHARE)
  await written
  if (unsaved.get(key) === latest) unsaved.delete(key)
}

/**
 * The page's database, with one record for each persisted slice. Small records are written at once.
 * Large ones, as the cache of users, would hold the page up at every change: they wait until it is
 * worth it, or until there is no more time.
 */
export const storeStorage = {
  async getItem(key: string): Promise<object | undefined> {
    unread.add(key)
    try {
      const text = await withTimeout(() => database.getItem<string>(key), PATIENCE)
      unread.delete(key)
      return text ? JSON.parse(text) : undefined
    } catch (error) {
      // The browser's word for a record whose file is lost for good.
      if (error instanceof DOMException && error.name === 'NotReadableError') unread.delete(key)
      defaultLogger.error(`The stored "${key}" could not be read`, error)
      throw error
    }
  },

  /** Completes once this state, or a later one, is written. */
  setItem(key: string, state: object): Promise<void> {
    if (unread.has(key)) return Promise.resolve()
    // A copy, because the persistence layer goes on collecting changes in this record.
    unsaved.set(key, { ...state })
    const written = planned.get(key) ?? write(key)
    planned.set(key, written)
    return written
  },

  removeItem: (key: string) => database.removeItem(key),

  /** Nothing that waits now waits any longer. */
  hurry() {
    haste.abort()
    haste = new AbortController()
  },

  /** For a page that ends with this turn. One that crashes loses what waits. */
  writeLast() {
    writeCommitted(
      RECORDS,
      [...unsaved].map(([key, state]) => [key, JSON.stringify(state)]),
    )
  },
}

database.ready().then(
  () => {
    if (database.driver() === localforage.INDEXEDDB) openCommittedWrites(NAME)
  },
  () => {
    // Every read tells of it.
  },
)
