import { expect, test } from 'vitest'
import { LatestLoad } from './latest-load'

test('only the newest load counts, until its place closes', () => {
  const load = new LatestLoad()
  const first = load.start()
  expect(first()).toBe(true)

  const second = load.start()
  expect([first(), second()]).toEqual([false, true])
  load.end()
  expect(second()).toBe(false)
})
