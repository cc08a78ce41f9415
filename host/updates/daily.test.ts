/*
 * Runs everyDay against a faked clock: once across a day's end, to the millisecond, and once
 * across a sleep. The sleep is played by setSystemTime, which moves the clock without firing the
 * timers that fell due.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { everyDay } from './daily'

/**
 * Second, minute and hour: 17:00:01, so the first test starts one second before it.
 */
const SCHEDULE = '1 0 17 * * *'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('comes every day at its time, until it is stopped', () => {
  vi.setSystemTime(new Date(2026, 1, 28, 17, 0, 0))
  const times: string[] = []
  const stop = everyDay(SCHEDULE, () => times.push(new Date().toString().slice(4, 24)))
  vi.advanceTimersByTime(24 * 60 * 60 * 1000 + 999)
  expect(times).toEqual(['Feb 28 2026 17:00:01'])
  vi.advanceTimersByTime(1)
  expect(times).toEqual(['Feb 28 2026 17:00:01', 'Mar 01 2026 17:00:01'])
  stop()
  vi.advanceTimersByTime(48 * 60 * 60 * 1000)
  expect(times).toHaveLength(2)
})

test('a time that the computer slept through is made up for within the hour, once', () => {
  vi.setSystemTime(new Date(2026, 1, 10, 16, 30))
  const act = vi.fn()
  const stop = everyDay(SCHEDULE, act)
  vi.setSystemTime(new Date(2026, 1, 13, 8, 0))
  vi.advanceTimersByTime(60 * 60 * 1000)
  expect(act).toHaveBeenCalledTimes(1)
  stop()
})
