import { createAction, type Reducer } from '@reduxjs/toolkit'
import { pickBy } from 'es-toolkit'
import { userLeft } from './per-user'

/** A slice's state as the page's database had it, and where it lies in the store. */
export interface RestoredSlice {
  path: readonly string[]
  state: object
}

/** What was kept for the signed-in user, and what another one has left. */
export const restored = createAction<{ own: RestoredSlice[]; ofOthers: RestoredSlice[] }>(
  'store/restored',
)

type Branch = Record<string, unknown>

const formOf = (value: object) =>
  Array.isArray(value) ? 'list' : typeof value === 'object' ? 'record' : 'value'

/** Another version may have kept something else under this name, and the page could not be drawn. */
const fits = (value: unknown, initial: unknown) =>
  value == null || initial == null || formOf(value) === formOf(initial)

/** Fields that the restored state lacks keep their defaults. */
function lay(before: object | undefined, { path, state }: RestoredSlice): Branch {
  const branch = before as Branch
  const [name, ...rest] = path
  if (name === undefined) {
    return { ...branch, ...pickBy(state as Branch, (value, field) => fits(value, branch[field])) }
  }
  return { ...branch, [name]: lay(branch[name] as Branch, { path: rest, state }) }
}

/** The store's reducer, which takes restored slices in. Those of another user end as if he had left. */
export function restorable<State extends object>(reducer: Reducer<State>): Reducer<State> {
  return (state, action) => {
    if (!restored.match(action)) return reducer(state, action)
    const { own, ofOthers } = action.payload
    const left =
      ofOthers.length > 0 ? reducer(ofOthers.reduce(lay, state) as State, userLeft()) : state
    return own.reduce(lay, left) as State
  }
}
