import type { Store } from '@reduxjs/toolkit'
import { partition, withTimeout } from 'es-toolkit'
import { shallowEqual } from 'react-redux'
import { defaultLogger } from '../log/page-log'
import type { PageDatabase } from './page-database'
import { restored } from './restored'
import { changedParts, joinParts } from './state-parts'

export interface KeptSlice {
  /** Where it lies in the store. The last name is its record's. */
  path: readonly [...branch: string[], name: string]
  version?: number
  /** By the version from which each holds: turn older states into newer ones. */
  migrations?: Record<number, (state: object) => object>
}

/** What lies in a record beside the state: its version, and who was signed in or an empty text. */
interface Origin {
  _version: number
  _uid: string
}

interface KeptState extends KeptSlice {
  /** What the database has, and what it is being given. */
  stored: object
  writing?: object | undefined
  /** Writes come one after another. */
  written: Promise<void>
  /** How many milliseconds the next change waits. */
  pause: number
  timer?: ReturnType<typeof setTimeout> | undefined
}

const DEFAULT_VERSION = 2

/** Writing a slice may take one part in so many of the page's time. */
const TIME_SHARE = 50

/** The page doesn't wait longer for what a busy disk has of a slice, nor tries earlier to write again. */
const PATIENCE = 20_000

const nameOf = ({ path }: KeptSlice) => path.at(-1) as string

const stateAt = (state: object, path: readonly string[]) =>
  path.reduce((part, name) => (part as Record<string, object>)[name] as object, state)

/** The migrations that a state of an earlier version has to go through, in their order. */
export const missingMigrations = (
  { version: last = DEFAULT_VERSION, migrations = {} }: Omit<KeptSlice, 'path'>,
  version: number,
) =>
  Object.entries(migrations)
    .filter(([from]) => Number(from) > version && Number(from) <= last)
    .map(([, migrate]) => migrate)

/** Keeps slices from start to start, each for its user where it begins anew for the next one. */
export class SliceKeeper {
  readonly #store: Store
  readonly #slices: readonly KeptSlice[]
  readonly #records: Omit<PageDatabase, 'clear'>
  readonly #getUid: () => string
  #kept: KeptState[] = []
  #tellRestored = () => {}
  readonly restored = new Promise<void>((resolve) => {
    this.#tellRestored = resolve
  })

  constructor(
    store: Store,
    slices: readonly KeptSlice[],
    records: Omit<PageDatabase, 'clear'>,
    getUid: () => string,
  ) {
    this.#store = store
    this.#slices = slices
    this.#records = records
    this.#getUid = getUid
  }

  /** What was kept for another user is not for this one, so it has to be known who is signed in. */
  async restore(signInKnown: Promise<unknown>): Promise<void> {
    const read = await Promise.all(this.#slices.map((slice) => this.#read(slice)))
    await signInKnown
    const found = read.filter((each) => each !== undefined)
    const uid = this.#getUid()
    const [ofOthers, own] = partition(found, (each) => (each.uid ?? uid) !== uid)
    const toState = ({ slice: { path }, state }: (typeof found)[number]) => ({ path, state })
    this.#store.dispatch(restored({ own: own.map(toState), ofOthers: ofOthers.map(toState) }))

    const state = this.#store.getState()
    this.#kept = found.map(({ slice, stored }) => {
      const now = stateAt(state, slice.path)
      const isStored = shallowEqual(stored, now)
      return { ...slice, stored: isStored ? now : stored, written: Promise.resolve(), pause: 0 }
    })
    this.#store.subscribe(() => this.#follow())
    this.#follow()
    this.#tellRestored()
  }

  /** Completes once all that has changed is in the database, or was refused there. */
  async write(): Promise<void> {
    await Promise.all(this.#changed().map((slice) => this.#write(slice)))
  }

  /** For a page that ends. */
  writeLast() {
    for (const slice of this.#changed()) {
      // What is being written may arrive or not.
      const parts = [slice.writing ?? slice.stored, slice.stored].flatMap((before) => [
        ...this.#changesSince(before, slice),
      ])
      this.#records.updateLast(nameOf(slice), new Map(parts))
    }
  }

  async #read(slice: KeptSlice) {
    try {
      const texts = await withTimeout(() => this.#records.read(nameOf(slice)), PATIENCE)
      return understand(slice, joinParts(texts))
    } catch (error) {
      // The slice begins without its record, and may not take its place.
      defaultLogger.error(`The stored "${nameOf(slice)}" could not be read`, error)
      return undefined
    }
  }

  #changed() {
    const state = this.#store.getState()
    return this.#kept.filter(({ path, stored }) => stateAt(state, path) !== stored)
  }

  #changesSince(before: object, slice: KeptState) {
    const state = stateAt(this.#store.getState(), slice.path)
    const origin: Origin = { _version: slice.version ?? DEFAULT_VERSION, _uid: this.#getUid() }
    return changedParts(before, { ...state, ...origin })
  }

  #follow() {
    for (const slice of this.#changed()) {
      slice.timer ??= setTimeout(() => this.#write(slice), slice.pause)
    }
  }

  #write(slice: KeptState): Promise<void> {
    clearTimeout(slice.timer)
    slice.timer = undefined
    slice.written = slice.written.then(() => this.#writeNext(slice))
    return slice.written
  }

  async #writeNext(slice: KeptState) {
    const state = stateAt(this.#store.getState(), slice.path)
    if (state === slice.stored) return
    const start = performance.now()
    const writing = this.#records.update(nameOf(slice), this.#changesSince(slice.stored, slice))
    slice.pause = (performance.now() - start) * TIME_SHARE
    slice.writing = state
    try {
      await writing
      slice.stored = state
    } catch (error) {
      defaultLogger.error(`"${nameOf(slice)}" could not be stored`, error)
      slice.pause = PATIENCE
    }
    slice.writing = undefined
  }
}

function understand(slice: KeptSlice, record: Partial<Origin>) {
  const { _version, _uid, ...stored } = record
  const found = { slice, stored, state: stored, uid: _uid }
  if (_version === undefined) return found
  try {
    const migrations = missingMigrations(slice, _version)
    return { ...found, state: migrations.reduce((state, migrate) => migrate(state), stored) }
  } catch (error) {
    defaultLogger.error(`The stored "${nameOf(slice)}" can't be used any more`, error)
    return { ...found, state: {} }
  }
}
