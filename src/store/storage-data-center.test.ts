import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { StorageDataCenter } from './storage-data-center'

const NOW = 1_700_000_000
let items: Map<string, string>
/** How many items fit. */
let room: number

beforeEach(() => {
  vi.useFakeTimers({ now: NOW * 1000 })
  items = new Map()
  room = 10
  vi.stubGlobal('localStorage', {
    get length() {
      return items.size
    },
    key: (index: number) => [...items.keys()][index] ?? null,
    getItem: (key: string) => items.get(key) ?? null,
    removeItem: (key: string) => items.delete(key),
    setItem(key: string, text: string) {
      if (items.size >= room) throw new DOMException('full', 'QuotaExceededError')
      items.set(key, text)
    },
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('a value reads back until it expires, and the purge takes away the rest', () => {
  const storage = new StorageDataCenter()
  storage.set('a', { b: 1 }, 60)
  storage.set('zv_forever', 'x')
  storage.set('now', 1, 0)
  expect(storage.get('zv_a', true)).toEqual({
    c: NOW * 1000,
    e: (NOW + 60) * 1000,
    v: '{"b":1}',
    r: 1,
  })
  expect([storage.get('a'), storage.get('now')]).toEqual([{ b: 1 }, null])
  expect(storage.get('forever', true)).toMatchObject({ e: 253_402_300_799_000 })

  vi.advanceTimersByTime(70_000)
  expect([...items.keys()]).toEqual(['zv_forever'])
})

test('what other code has stored is read as it is and never purged', () => {
  const storage = new StorageDataCenter({ prefix: '' })
  items.set('number', '1').set('text', 'no JSON')
  vi.advanceTimersByTime(20_000)
  expect([storage.get('number'), storage.get('text'), storage.get('absent')]).toEqual([
    1,
    null,
    null,
  ])
  expect(items.size).toBe(2)
})

test('a full area makes room by what has expired, or says that nothing was stored', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const storage = new StorageDataCenter()
  room = 1
  storage.set('old', 1, 1)
  vi.setSystemTime((NOW + 2) * 1000)
  expect(storage.set('new', 2)).toBe(true)
  expect(storage.set('more', 3)).toBe(false)
  expect([...items.keys()]).toEqual(['zv_new'])
  expect([warn.mock.calls.length, error.mock.calls.length]).toEqual([1, 1])
})

test('a walk may remove items without missing others, and ends on false', () => {
  const storage = new StorageDataCenter()
  for (const key of ['a', 'b', 'c', 'd']) storage.set(key, key)
  const seen: string[] = []
  storage.each(({ key }) => {
    seen.push(key)
    storage.remove(key)
    return key !== 'c'
  })
  expect(seen).toEqual(['a', 'b', 'c'])
})

test('without storage every operation does nothing', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('localStorage', undefined)
  const storage = new StorageDataCenter()
  expect([storage.set('a', 1), storage.get('a'), storage.length]).toEqual([false, null, 0])
  expect(error).toHaveBeenCalledExactlyOnceWith('localStorage is not supported.')
})
