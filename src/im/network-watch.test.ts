import { beforeEach, expect, test, vi } from 'vitest'
import { NetworkWatch } from './network-watch'

beforeEach(() => {
  vi.useFakeTimers()
})

type Report = [after: number, imType: 'zim' | 'tim', state: string]

test.each<[string, Report[], number]>([
  [
    'a short cut',
    [
      [0, 'zim', 'disconnected'],
      [3000, 'zim', 'connected'],
    ],
    0,
  ],
  [
    'a cut that ends for one way only',
    [
      [0, 'zim', 'disconnected'],
      [0, 'tim', 'disconnected'],
      [4000, 'zim', 'connected'],
    ],
    0,
  ],
  [
    'a long cut, of which both ways tell again and again',
    [
      [0, 'zim', 'disconnected'],
      [100, 'tim', 'disconnected'],
      [1000, 'zim', 'disconnected'],
      [9000, 'zim', 'disconnected'],
    ],
    1,
  ],
  [
    'two long cuts',
    [
      [0, 'zim', 'disconnected'],
      [6000, 'zim', 'connected'],
      [1000, 'zim', 'disconnected'],
    ],
    2,
  ],
])('%s is told as often as it matters', (_name, reports, times) => {
  const onBroken = vi.fn(() => true)
  const watch = new NetworkWatch(onBroken)
  for (const [after, imType, state] of reports) {
    vi.advanceTimersByTime(after)
    watch.hear(imType, state)
  }
  vi.advanceTimersByTime(60_000)
  expect(onBroken).toHaveBeenCalledTimes(times)
})
