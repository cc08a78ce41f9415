import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { TaskQueue } from './task-queue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** A queue whose tasks end when they are told to, with what happened to them. */
function setUp() {
  const queue = new TaskQueue()
  const events: string[] = []
  const ends = new Map<string, () => void>()
  const add = (name: string) =>
    queue.add(
      () => (params: string) => {
        events.push(`start ${params}`)
        return new Promise<string>((resolve) => ends.set(name, () => resolve(name)))
      },
      (result) => events.push(`end ${result}`),
      name,
    )
  const end = async (name: string) => {
    ends.get(name)?.()
    await vi.runAllTimersAsync()
  }
  return { queue, events, add, end }
}

test('tasks run one at a time, in order, without those taken out', async () => {
  const { queue, events, add, end } = setUp()
  const [a, b] = [add('a'), add('b'), add('c')]
  await vi.runAllTimersAsync()
  expect([queue.del(a ?? ''), queue.del(b ?? '')]).toEqual([false, true])
  expect(events).toEqual(['start a'])

  await end('a')
  expect(events).toEqual(['start a', 'end a', 'start c'])
})

test('a task that fails, is none, or can’t be made does not stop the queue', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { queue, events, add } = setUp()
  queue.add(() => () => Promise.reject(new Error('failed')))
  queue.add(() => {
    throw new Error('not made')
  })
  queue.add(() => undefined)
  expect(queue.add('no function' as never)).toBeUndefined()
  add('last')
  await vi.runAllTimersAsync()
  expect(events).toEqual(['start last'])
  expect(warn).toHaveBeenCalledTimes(2)
})

test('what is added after clearing waits for the running task and survives its end', async () => {
  const { queue, events, add, end } = setUp()
  add('old')
  add('never')
  await vi.runAllTimersAsync()
  queue.clear()
  add('new')
  await vi.runAllTimersAsync()
  expect(events).toEqual(['start old'])

  await end('old')
  expect(events).toEqual(['start old', 'end old', 'start new'])
})
