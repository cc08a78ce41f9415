import { configureStore } from '@reduxjs/toolkit'
import { beforeEach, expect, test, vi } from 'vitest'
import { getSingleInstance } from '../services/service-look-up'
import { discoverSlice } from './discover'
import { type DiscoverPage, DiscoverService, NETWORK_FAILURE } from './discover-service'
import { loadMoreDiscoverChannels } from './load-discover-channels'

const service = getSingleInstance(DiscoverService)
const page = (hasMore: boolean, ...ids: number[]): DiscoverPage => ({
  hasMore,
  records: ids.map((firstChannelId) => ({ firstChannelId })),
})

let store: ReturnType<typeof createDiscoverStore>
const createDiscoverStore = () => configureStore({ reducer: { discover: discoverSlice.reducer } })
const shown = () => store.getState().discover.discoverChannels.ids
const load = (options?: Parameters<typeof loadMoreDiscoverChannels>[0]) =>
  store.dispatch(loadMoreDiscoverChannels(options))

beforeEach(() => {
  vi.restoreAllMocks()
  store = createDiscoverStore()
})

test('pages follow each other until the last', async () => {
  const list = vi.spyOn(service, 'loadDiscoverList')
  list.mockResolvedValueOnce(page(true, 1, 2)).mockResolvedValueOnce(page(false, 2, 3))
  await load({ isInit: true })
  await Promise.all([load(), load()])
  await load()
  expect(list.mock.calls).toEqual([[1], [2]])
  expect(shown()).toEqual([1, 2, 3])
})

test('only the newest search shows, also when an earlier one answers last', async () => {
  const answers: Record<string, (found: DiscoverPage) => void> = {}
  vi.spyOn(service, 'searchDiscoverList').mockImplementation(
    (_page, word) =>
      new Promise((resolve) => {
        answers[word] = resolve
      }),
  )
  const first = load({ isInit: true, searchWords: '桌游' })
  const second = load({ isInit: true, searchWords: '摄影' })
  answers.摄影?.(page(false, 7))
  await second
  answers.桌游?.(page(true, 8))
  await first
  expect(shown()).toEqual([7])
  expect(store.getState().discover).toMatchObject({ loading: false, searchWords: '摄影' })
})

test('a failed load leaves what is shown and can be repeated', async () => {
  const list = vi.spyOn(service, 'loadDiscoverList')
  const failed: DiscoverPage = { hasMore: false, records: [], failure: NETWORK_FAILURE }
  list.mockResolvedValueOnce(page(true, 1)).mockResolvedValueOnce(failed)
  await load({ isInit: true })
  await load()
  expect(store.getState().discover).toMatchObject({ loading: false, failure: NETWORK_FAILURE })
  list.mockResolvedValueOnce(page(true, 2))
  await load()
  expect(store.getState().discover.failure).toBeUndefined()
  expect(shown()).toEqual([1, 2])

  list.mockResolvedValueOnce(failed).mockResolvedValueOnce(page(false, 3))
  await load({ isInit: true })
  expect(shown()).toEqual([1, 2])
  await load()
  expect(shown()).toEqual([3])
})
