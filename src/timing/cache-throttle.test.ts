import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CacheThrottle } from './cache-throttle'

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
