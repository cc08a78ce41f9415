import type { Reducer } from '@reduxjs/toolkit'
import { createMigrate, type MigrationManifest, persistReducer } from 'redux-persist'
import { storeStorage } from './store-storage'

interface PersistOptions<State> {
  name?: string
  version?: number
  /** By the version from which each holds: turn older records into newer ones. */
  migrations?: Record<number, (state: unknown) => State>
}

/** The slice's reducer, which keeps its state in the page's database and restores it at the start. */
export function persistSlice<State>(
  slice: { name: string; reducer: Reducer<State> },
  { name, version = 2, migrations }: PersistOptions<State> = {},
): Reducer<State> {
  // Outside a page there is nothing to keep the state in.
  if (typeof document === 'undefined') return slice.reducer
  if (!Number.isInteger(version)) {
    console.error('Version must be integer')
    throw new Error('version must be integer')
  }
  const settings = {
    key: name || slice.name,
    version,
    storage: storeStorage,
    keyPrefix: '',
    // The storage turns whole records into text.
    serialize: false,
    deserialize: false,
    // The storage has its own, after which it leaves the record alone.
    timeout: 0,
    migrate: migrations && createMigrate(migrations as unknown as MigrationManifest),
  }
  return persistReducer(settings, slice.reducer) as Reducer<State>
}
