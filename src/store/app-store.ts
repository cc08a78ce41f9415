import { createListenerMiddleware } from '@reduxjs/toolkit'
import type { AppDispatch, AppStore, RootState } from '../start/create-store'

let store: AppStore | undefined

export function setStore(newStore: AppStore) {
  store = newStore
}

/** The page's one store, for code outside components. */
export function getStore(): AppStore {
  if (!store) throw new Error('The page has no store yet')
  return store
}

export const listenerMiddleware = createListenerMiddleware<RootState, AppDispatch>({
  onError: (error) => console.error('A store listener failed', error),
})

/** Runs effects after the reducers. Gives back what removes the listener. */
export const startAppListening = listenerMiddleware.startListening
