import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonUtilsServices } from './common-utils-services'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('of runs of one type only the last happens, after its own or a random delay', () => {
  const runs = new CommonUtilsServices()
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
