import { get } from 'es-toolkit/compat'
import { shallowEqual } from 'react-redux'
import type { RootState } from '../start/create-store'
import { useAppSelector } from './app-hooks'

export interface SliceHook<Slice> {
  (): Slice
  <Key extends keyof Slice>(key: Key): Slice[Key]
  /** A dotted path. */
  (path: string): unknown
}

/** A hook for a slice's whole state, or with a key for one value of it. */
export function createSliceHook<Slice extends object>(
  select: (state: RootState) => Slice,
): SliceHook<Slice> {
  return (path?: PropertyKey) =>
    useAppSelector((state) => {
      const slice = select(state)
      return path === undefined ? slice : get(slice, path)
    }, shallowEqual)
}
