import { configureStore } from '@reduxjs/toolkit'
import { persistStore } from 'redux-persist'
import { afterEach, expect, test, vi } from 'vitest'
import { memberListStatusSlice } from '../channels/member-list-status'
import { keepLastChanges } from './last-changes'
import { persistSlice } from './persist-slice'

const { page, records, reading } = vi.hoisted(() => {
  const page = Object.assign(new EventTarget(), { hidden: false })
  vi.stubGlobal('document', page)
  vi.stubGlobal('window', page)
  return { page, records: new Map<string, string>(), reading: { time: 0 } }
})
vi.mock('../log/page-log', () => ({ defaultLogger: { error() {} } }))
vi.mock('localforage', () => {
  const database = {
    ready: async () => {},
    driver: () => '',
    async getItem(key: string) {
      if (reading.time) await new Promise((resolve) => setTimeout(resolve, reading.time))
      return records.get(key)
    },
    setItem: async (key: string, text: string) => records.set(key, text),
  }
  return { default: { INDEXEDDB: 'indexedDB', createInstance: () => database } }
})

function createStore() {
  const store = configureStore({
    reducer: persistSlice(memberListStatusSlice),
    middleware: (getDefaultMiddleware) => getDefaultMiddleware({ serializableCheck: false }),
  })
  const change = (status: number) =>
    store.dispatch(memberListStatusSlice.actions.setMemberListStatus(status))
  return { store, change, persistor: persistStore(store) }
}

const written = () => JSON.parse(records.get('memberList') ?? '{}').memberListStatus

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a large record waits, but not once its window is hidden or the application quits', async () => {
  vi.useFakeTimers()
  // Whatever is measured takes 100 ms.
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 100))
  const handle = vi.fn<(type: string, handler: () => Promise<void>) => void>()
  vi.stubGlobal('channelBridge', { mainWindow: { windowBroadcast: { handle } } })

  const { change, persistor } = createStore()
  keepLastChanges(persistor)
  await vi.advanceTimersByTimeAsync(100)

  change(2)
  await vi.advanceTimersByTimeAsync(4000)
  expect(written()).toBe(1)
  page.hidden = true
  page.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(0)
  expect(written()).toBe(2)

  change(3)
  await handle.mock.lastCall?.[1]()
  expect(written()).toBe(3)
})

test('a record that a busy disk delivers too late is not written over', async () => {
  vi.useFakeTimers()
  const record = JSON.stringify({ memberListStatus: 7, _persist: { version: 2 } })
  records.set('memberList', record)
  reading.time = 30_000
  const { store, change } = createStore()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(store.getState()).toMatchObject({ memberListStatus: 1, _persist: { rehydrated: true } })
  change(2)
  await vi.advanceTimersByTimeAsync(20_000)
  change(3)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(records.get('memberList')).toBe(record)
})
