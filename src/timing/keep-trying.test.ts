import { afterEach, expect, test, vi } from 'vitest'
import { keepTrying } from './keep-trying'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a load is repeated ever more seldom, one at a time, and at once when the network is back', async () => {
  vi.useFakeTimers()
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  const load = vi.fn(async () => {})
  const stop = keepTrying(load)
  await vi.advanceTimersByTimeAsync(60_000)
  const inFirstMinute = load.mock.calls.length
  expect(inFirstMinute).toBeGreaterThan(3)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(load.mock.calls.length - inFirstMinute).toBeLessThan(45)

  load.mockClear()
  let finish = () => {}
  load.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve
    }),
  )
  for (let times = 0; times < 2; times++) page.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(load).toHaveBeenCalledOnce()
  finish()
  await vi.advanceTimersByTimeAsync(2000)
  expect(load).toHaveBeenCalledTimes(2)

  stop()
  page.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(load).toHaveBeenCalledTimes(2)
})
