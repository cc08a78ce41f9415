import { beforeEach, expect, test, vi } from 'vitest'
import type { ImTopic } from './im-records'
import { TopicLists } from './topic-lists'

const topic = (groupID: string, topicID: string) => ({ groupID, topicID }) as ImTopic

const load = vi.fn(async (groupID: string) => [topic(groupID, `${groupID}-1`)])
const onUpdated = vi.fn()
const onStored = vi.fn()
let isReady: boolean
let lists: TopicLists

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  isReady = true
  lists = new TopicLists({ isReady: () => isReady, load, onUpdated, onStored })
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

test('a list that could not be had is asked for again when the others had their turn', async () => {
  load.mockRejectedValueOnce(new Error('The service is busy'))
  lists.request(['a', 'b'])
  await vi.advanceTimersByTimeAsync(1000)
  isReady = false
  await vi.advanceTimersByTimeAsync(1000)
  expect(load.mock.calls).toEqual([['a'], ['b']])
  isReady = true
  lists.resume()
  await vi.advanceTimersByTimeAsync(0)
  expect(lists.get('a')?.topicListCache).toHaveProperty('a-1')
})

test('what waits for the chat is fetched once that is ready', async () => {
  isReady = false
  lists.request(['a'])
  expect(load).not.toHaveBeenCalled()
  isReady = true
  lists.resume()
  expect(load).toHaveBeenCalledExactlyOnceWith('a')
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
