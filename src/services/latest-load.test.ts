import { expect, test } from 'vitest'
import { LatestLoad } from './latest-load'

test('only the newest load counts, and only while what it asked for is shown', () => {
  const load = new LatestLoad()
  let shown = 'lobby'
  const first = load.start()
  expect(first()).toBe(true)

  const second = load.start(() => shown === 'lobby')
  expect([first(), second()]).toEqual([false, true])
  shown = 'garden'
  expect(second()).toBe(false)

  const third = load.start()
  load.end()
  expect(third()).toBe(false)
})
