import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CacheThrottle } from './cache-throttle'
import { DelayedRuns } from './delayed-runs'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('ids of one window are handed over together, each once', () => {
  const callback = vi.fn()
  const throttle = new CacheThrottle({ callback })
  throttle.addList([3, 5])
  vi.advanceTimersByTime(999)
  throttle.addList([5, 7])
  expect(callback).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  throttle.add(3)
  vi.advanceTimersByTime(1000)
  expect(callback.mock.calls).toEqual([[[3, 5, 7]], [[3]]])
})

test('a leading delivery comes at once, the rest at the end of the window', () => {
  const callback = vi.fn()
  const throttle = new CacheThrottle({ callback, leading: true })
  throttle.add(3)
  throttle.add(4)
  expect(callback.mock.calls).toEqual([[[3]]])
  vi.advanceTimersByTime(1000)
  expect(callback.mock.calls).toEqual([[[3]], [[4]]])
})

test('of runs of one type only the last happens, after its own or a random delay', () => {
  const runs = new DelayedRuns()
  const ran: string[] = []
  const run = (type: string, name: string, time?: number) =>
    runs.delayRun({ type, fn: () => ran.push(name), ...(time !== undefined && { time }) })
  run('1101', 'first', 2500)
  vi.advanceTimersByTime(2000)
  run('1101', 'second', 300)
  run('1102', 'random', 0)
  vi.advanceTimersByTime(999)
  expect(ran).toEqual(['second'])
  vi.advanceTimersByTime(10_001)
  expect(ran).toEqual(['second', 'random'])

  run('1101', 'cleared')
  runs.clearDelayTimer()
  vi.runAllTimers()
  expect(ran).toHaveLength(2)
})
