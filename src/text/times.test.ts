import { afterEach, expect, test, vi } from 'vitest'
import { formatDay, formatSeconds, getUnixTimestamp } from './times'

afterEach(() => vi.useRealTimers())

test.each([
  [new Date(2024, 0, 2, 0, 5), '今天 00:05'],
  [new Date(2024, 0, 1, 23, 59), '昨天 23:59'],
  [new Date(2024, 0, 8, 7, 3), '01-08 07:03'],
  [new Date(2023, 11, 31, 9, 0), '2023-12-31 09:00'],
])('on 2 January %s shows as %s', (moment, shown) => {
  vi.useFakeTimers({ now: new Date(2024, 0, 2, 9) })
  expect(formatDay(moment.getTime() / 1000)).toBe(shown)
})

test.each([
  [125, '02:05'],
  ['59.9', '00:59'],
  [6000, '100:00'],
  ['abc', ''],
  [{}, ''],
])('%s seconds show as "%s"', (duration, shown) => expect(formatSeconds(duration)).toBe(shown))

test('a time is read in whole seconds, and what is none as 0', () => {
  vi.useFakeTimers({ now: 1_700_000_000_999 })
  expect(getUnixTimestamp()).toBe(1_700_000_000)
  expect(getUnixTimestamp(1000.7)).toBe(1000)
  expect(getUnixTimestamp('2024-01-01T00:00:00Z')).toBe(1_704_067_200)
  expect(getUnixTimestamp('no date')).toBe(0)
})
