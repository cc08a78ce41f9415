import { createAction, type Reducer } from '@reduxjs/toolkit'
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

/** Fields that the restored state lacks keep their defaults. */
function lay(branch: object | undefined, { path, state }: RestoredSlice): Branch {
  const [name, ...rest] = path
  if (name === undefined) return { ...branch, ...state }
  const part = (branch as Branch)[name] as Branch
  return { ...branch, [name]: lay(part, { path: rest, state }) }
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
