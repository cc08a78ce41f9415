/*
 * Checks when the last changes of a persisted slice reach the database, with a Map in place of
 * localforage and simulated time. A first write is made slow, so that the next change has to wait;
 * hiding the page and calling the registered window handler must each end such a wait.
 */
import { configureStore } from '@reduxjs/toolkit'
import { persistStore } from 'redux-persist'
import { afterEach, expect, test, vi } from 'vitest'
import { memberListStatusSlice } from './common/member-list'
import { keepLastChanges } from './last-changes'
import { persistSlice } from './persist-slice'

/**
 * Hoisted above the imports, because the mock factory uses records and the imported modules should
 * find this document when they load.
 */
const { page, records } = vi.hoisted(() => {
  const page = Object.assign(new EventTarget(), { hidden: false })
  vi.stubGlobal('document', page)
  return { page, records: new Map<string, string>() }
})
vi.mock('localforage', () => {
  const getItem = async (key: string) => records.get(key)
  const setItem = async (key: string, text: string) => records.set(key, text)
  return { default: { createInstance: () => ({ getItem, setItem }) } }
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a large record waits, but not once its window is hidden or the application quits', async () => {
  vi.useFakeTimers()
  // Whatever is measured takes 100 ms.
  let clock = 0
  // Two successive readings differ by 100 ms. With storeStorage's factor of 50 that makes a pause
  // of 5000 ms.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 100))
  const handle = vi.fn<(type: string, handler: () => Promise<void>) => void>()
  vi.stubGlobal('channelBridge', { mainWindow: { windowBroadcast: { handle } } })

  const store = configureStore({
    reducer: persistSlice(memberListStatusSlice),
    middleware: (getDefaultMiddleware) => getDefaultMiddleware({ serializableCheck: false }),
  })
  keepLastChanges(persistStore(store))
  // Lets restoring and the first write finish, which sets the pause for the next one.
  await vi.advanceTimersByTimeAsync(100)
  const change = (status: number) =>
    store.dispatch(memberListStatusSlice.actions.setMemberListStatus(status))
  const written = () => JSON.parse(records.get('memberList') ?? '{}').memberListStatus

  change(2)
  // Still within the 5000 ms, so the record has the old status.
  await vi.advanceTimersByTimeAsync(4000)
  expect(written()).toBe(1)
  page.hidden = true
  page.dispatchEvent(new Event('visibilitychange'))
  // Advances no time but lets pending promises run.
  await vi.advanceTimersByTimeAsync(0)
  expect(written()).toBe(2)

  change(3)
  // Calls the handler registered last and awaits it: the write must be complete once its promise
  // resolves.
  await handle.mock.lastCall?.[1]()
  expect(written()).toBe(3)
})
