import { createAction, type Reducer } from '@reduxjs/toolkit'

/** Somebody has signed out, or another user has signed in over him. */
export const userLeft = createAction('user/left')

/** The slice's reducer, which starts anew for the next user. */
export const perUser =
  <State>({ reducer }: { reducer: Reducer<State> }): Reducer<State> =>
  (state, action) =>
    reducer(userLeft.match(action) ? undefined : state, action)
