import { attempt } from 'es-toolkit'
import { type IDBPDatabase, openDB } from 'idb'
import { packParts, unpackParts } from './packed-parts'
import { type ChangedParts, localRecords, type PageRecords } from './page-records'

interface DatabasePlace {
  name: string
  version: number
  store: string
}

const recordsIn = (database: IDBPDatabase, store: string): PageRecords => ({
  read: (record) => database.getAll(store, IDBKeyRange.bound([record], [record, []])),
  async update(record, parts) {
    const transaction = database.transaction(store, 'readwrite')
    const requests = [...parts].map(([part, text]) =>
      text === null
        ? transaction.store.delete([record, part])
        : transaction.store.put(text, [record, part]),
    )
    transaction.commit()
    await Promise.all([...requests, transaction.done])
  },
  clear: () => database.clear(store),
})

/** What the page keeps on disk. */
export class PageDatabase implements PageRecords {
  readonly #place: DatabasePlace
  #opened: Promise<PageRecords> | undefined
  #hasBeenOpen = false

  constructor(place: DatabasePlace) {
    this.#place = place
    this.#records.catch(() => {})
  }

  get #records(): Promise<PageRecords> {
    this.#opened ??= this.#open()
    return this.#opened
  }

  async read(record: string) {
    const records = await this.#records
    const key = this.#lastKey(record)
    const last = localStorage.getItem(key)
    if (last) {
      // One that is damaged takes no more with it than itself.
      const parts = attempt(() => unpackParts(last))[1]
      if (parts) await records.update(record, parts)
      localStorage.removeItem(key)
    }
    return records.read(record)
  }

  async update(record: string, parts: ChangedParts) {
    await (await this.#records).update(record, parts)
  }

  /**
   * For a page that ends. The browser's database drops what it hasn't finished by then, so that local
   * storage takes it until the record is read again.
   */
  updateLast(record: string, parts: ChangedParts) {
    try {
      localStorage.setItem(this.#lastKey(record), packParts(parts))
    } catch {
      // There is no room for so much, but a chance that it gets through.
      this.update(record, parts).catch(() => {})
    }
  }

  async clear() {
    await (await this.#records).clear()
  }

  #lastKey(record: string) {
    return `${this.#place.name}/last/${record}`
  }

  async #open(): Promise<PageRecords> {
    const { name, version, store } = this.#place
    try {
      const database = await openDB(name, version, {
        upgrade: (database) => void database.createObjectStore(store),
        terminated: () => {
          this.#opened = undefined
        },
      })
      this.#hasBeenOpen = true
      return recordsIn(database, store)
    } catch (error) {
      if (!this.#hasBeenOpen) return localRecords(name)
      // The next start reads the database again: what was written elsewhere meanwhile would be lost.
      this.#opened = undefined
      throw error
    }
  }
}
