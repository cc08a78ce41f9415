import { beforeEach, expect, test, vi } from 'vitest'
import type { ImTopic } from './im-records'
import { TopicLists } from './topic-lists'

const topic = (groupID: string, topicID: string) => ({ groupID, topicID }) as ImTopic

const load = vi.fn(async (groupID: string) => [topic(groupID, `${groupID}-1`)])
const onUpdated = vi.fn()
const onStored = vi.fn()
/** Groups whose client isn't ready. */
let waiting: string[]
let lists: TopicLists

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  waiting = []
  const isReady = (groupID: string) => !waiting.includes(groupID)
  lists = new TopicLists({ isReady, load, onUpdated, onStored })
})

test('lists are fetched one a second, also past one that never comes', async () => {
  load.mockReturnValueOnce(new Promise(() => {}))
  lists.request(['a', 'b', 'a', 'c'])
  expect(load.mock.calls).toEqual([['a']])
  await vi.advanceTimersByTimeAsync(999)
  expect(load).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1001)
  expect(load.mock.calls).toEqual([['a'], ['b'], ['c']])
  expect(lists.get('b')?.topicListCache).toHaveProperty('b-1')
})

test('a list that could not be had is asked for again for two minutes', async () => {
  load.mockRejectedValueOnce(new Error('The service is busy')).mockResolvedValueOnce([])
  lists.request(['a'])
  await vi.advanceTimersByTimeAsync(2999)
  expect(load).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1)
  expect(lists.get('a')?.topicListCache).toHaveProperty('a-1')

  load.mockClear()
  for (let tries = 0; tries < 20; tries++) load.mockResolvedValueOnce([])
  lists.request(['b'])
  await vi.advanceTimersByTimeAsync(120_000)
  expect(load).toHaveBeenCalledTimes(7)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(load).toHaveBeenCalledTimes(8)
  load.mockReset()
})

test('what waits for its client is fetched once that is ready, and holds up nothing else', () => {
  waiting = ['a']
  lists.request(['a', 'b'])
  expect(load).toHaveBeenCalledExactlyOnceWith('b')
  waiting = []
  vi.advanceTimersByTime(1000)
  expect(load).toHaveBeenLastCalledWith('a')
})

test("the last user's list doesn't come to the next one", async () => {
  lists.request(['a'])
  lists.clear()
  await vi.advanceTimersByTimeAsync(0)
  expect(lists.getAll()).toEqual([])
})

test('changes are handed on at once, then together', () => {
  const [a, b, c] = [topic('g', '1'), topic('g', '2'), topic('g', '1')]
  for (const changed of [a, b, c]) lists.update(changed)
  expect(onUpdated.mock.calls).toEqual([[[a]]])
  vi.advanceTimersByTime(300)
  expect(onUpdated.mock.lastCall).toEqual([[b, c]])
  expect(lists.get('g')?.topicListCache).toEqual({ 1: c, 2: b })
  expect(onStored).toHaveBeenCalledTimes(3)
})
