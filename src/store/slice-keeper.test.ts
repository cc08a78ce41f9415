import { combineReducers, configureStore, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultLogger } from '../log/page-log'
import type { PageDatabase } from './page-database'
import type { ChangedParts } from './page-records'
import { perUser } from './per-user'
import { restorable } from './restored'
import { type KeptSlice, missingMigrations, SliceKeeper } from './slice-keeper'

const numberSlice = <Name extends string>(name: Name) =>
  createSlice({
    name,
    initialState: { value: 0, table: {} as Record<string, string> },
    reducers: {
      setTable(state, { payload }: PayloadAction<string[]>) {
        state.table = Object.fromEntries(payload.map((id) => [id, id]))
      },
      set(state, { payload }: PayloadAction<number>) {
        state.value = payload
      },
    },
  })

const settings = numberSlice('settings')
const rooms = numberSlice('rooms')
const KEPT: KeptSlice[] = [{ path: ['settings'] }, { path: ['channel', 'rooms'] }]

let disk: Map<string, Map<string, string>>
let records: Pick<PageDatabase, 'read' | 'update' | 'updateLast'>

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(defaultLogger, 'error').mockImplementation(() => {})
  disk = new Map()
  const update = async (record: string, parts: ChangedParts) => {
    const texts = disk.get(record) ?? new Map()
    disk.set(record, texts)
    for (const [part, text] of parts) {
      if (text === null) texts.delete(part)
      else texts.set(part, text)
    }
  }
  records = {
    read: async (record) => [...(disk.get(record)?.values() ?? [])],
    update,
    updateLast: update,
  }
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const stored = (record: string) => JSON.parse(disk.get(record)?.get('') ?? '{}').value
const store = (record: string, _uid: string, value: number) =>
  disk.set(record, new Map([['', JSON.stringify({ value, _version: 2, _uid })]]))

/** What a start of the page makes of the records. */
async function startPage(uid = '7') {
  const channel = combineReducers({ rooms: perUser(rooms) })
  const reducer = restorable(combineReducers({ settings: settings.reducer, channel }))
  const page = configureStore({ reducer })
  const keeper = new SliceKeeper(page, KEPT, records, () => uid)
  const restoring = keeper.restore(Promise.resolve())
  await vi.advanceTimersByTimeAsync(20_000)
  await restoring
  return { page, keeper }
}

test.each([
  { who: 'the same user', uid: '7', value: 5 },
  { who: 'another user', uid: '8', value: 0 },
  { who: 'nobody', uid: '', value: 0 },
])('what belongs to a user is there for $who: $value', async ({ uid, value }) => {
  store('settings', '7', 4)
  store('rooms', '7', 5)
  const { page } = await startPage(uid)
  expect(page.getState()).toEqual({
    settings: { value: 4, table: {} },
    channel: { rooms: { value, table: {} } },
  })
  expect(stored('rooms')).toBe(value)
})

test('what another version has kept in another form begins anew', async () => {
  const record = { value: [4], table: { 9: '9' }, _version: 2, _uid: '7' }
  disk.set('settings', new Map([['', JSON.stringify(record)]]))
  const { page } = await startPage()
  expect(page.getState().settings).toEqual({ value: 0, table: { 9: '9' } })
})

test('a large slice waits, but not when there is no more time', async () => {
  // Whatever is measured takes 100 ms.
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 100))
  const { page, keeper } = await startPage()
  page.dispatch(rooms.actions.set(2))
  page.dispatch(rooms.actions.set(3))
  await vi.advanceTimersByTimeAsync(4000)
  expect(stored('rooms')).toBe(0)
  await vi.advanceTimersByTimeAsync(1000)
  expect(stored('rooms')).toBe(3)

  page.dispatch(rooms.actions.set(4))
  keeper.writeLast()
  expect(stored('rooms')).toBe(4)
})

test('a record that a busy disk delivers too late is not written over', async () => {
  store('rooms', '7', 5)
  const { read } = records
  records.read = (key) =>
    key === 'rooms' ? new Promise((resolve) => setTimeout(resolve, 30_000)) : read(key)
  const { page, keeper } = await startPage()
  page.dispatch(settings.actions.set(1))
  page.dispatch(rooms.actions.set(1))
  await vi.advanceTimersByTimeAsync(60_000)
  await keeper.write()
  expect([stored('settings'), stored('rooms')]).toEqual([1, 5])
})

test('what a full disk refuses is written later', async () => {
  const { page } = await startPage()
  const { update } = records
  records.update = () => Promise.reject(new DOMException('full', 'QuotaExceededError'))
  page.dispatch(rooms.actions.set(1))
  await vi.advanceTimersByTimeAsync(100)
  expect(stored('rooms')).toBe(0)
  records.update = update
  page.dispatch(settings.actions.set(1))
  await vi.advanceTimersByTimeAsync(20_000)
  expect([stored('rooms'), stored('settings')]).toEqual([1, 1])
})

test('a page that ends while it writes counts neither on that write nor on its loss', async () => {
  const { page, keeper } = await startPage()
  const { update } = records
  let arrive = () => {}
  records.update = (record, parts) => {
    arrive = () => void update(record, parts)
    return new Promise(() => {})
  }
  page.dispatch(rooms.actions.setTable(['a', 'b']))
  await vi.advanceTimersByTimeAsync(100)
  page.dispatch(rooms.actions.setTable([]))
  arrive()
  keeper.writeLast()
  expect((await startPage()).page.getState().channel.rooms.table).toEqual({})
})

test.each([
  { version: -1, missing: [3, 4] },
  { version: 3, missing: [4] },
  { version: 4, missing: [] },
  { version: 6, missing: [] },
])('a state of version $version lacks the migrations $missing', ({ version, missing }) => {
  const to = (changed: number) => () => ({ changed })
  const slice = { version: 4, migrations: { 5: to(5), 4: to(4), 3: to(3) } }
  const changes = missingMigrations(slice, version).map((migrate) => migrate({}))
  expect(changes).toEqual(missing.map((changed) => ({ changed })))
})
