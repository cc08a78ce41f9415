import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ApiEnvelope } from '#common/webapi/types'
import { SubChannelService } from '../../channels/rooms/sub-channel-service'
import { createStore } from '../../start/create-store'
import { userHttp } from '../../webapi/http'
import type { OrderMove } from './order-moves'
import { SubChannelOrderServices, selectShownGroups } from './sub-channel-order'

vi.mock('../../webapi/http', () => ({ http: {}, userHttp: { get: vi.fn(), post: vi.fn() } }))
vi.stubGlobal('api', { logToFile: vi.fn() })

const CHANNEL = 6
const { store } = createStore()
const layout = new SubChannelService()
const order = new SubChannelOrderServices()
const post = vi.mocked(userHttp.post)

const groupOf = (ids: number[]) => ({
  groupId: 0,
  secondChannelList: ids.map((secondChannelId) => ({ secondChannelId })),
})
const list = (...ids: number[]) => layout.updateSubChannelInfo(CHANNEL, [groupOf(ids)])
/** What the server lists, which the page may not know yet. */
const serve = (...ids: number[]) =>
  vi.mocked(userHttp.get).mockResolvedValue({
    error: 0,
    data: { userSecondChannelList: [groupOf(ids)] },
  } as ApiEnvelope)
const shown = () => selectShownGroups(store.getState(), CHANNEL)[0]?.sidList
const toTop = (id: number): OrderMove => ({ kind: 'room', id, groupId: 0 })
const saved = () =>
  post.mock.calls.map(([, fields]) =>
    JSON.parse((fields as { groupList: string }).groupList)[0].secondChannelList.map(
      ({ secondChannelId }: { secondChannelId: number }) => secondChannelId,
    ),
  )
const answer = (error: number) => ({ error }) as ApiEnvelope

beforeEach(() => {
  vi.useFakeTimers()
  post.mockReset()
  list(1, 2, 3)
  serve(1, 2, 3)
})
afterEach(() => vi.useRealTimers())

test('moves of a burst are saved once, with what another manager has changed', async () => {
  post.mockResolvedValue(answer(0))
  order.move(CHANNEL, toTop(3))
  await vi.advanceTimersByTimeAsync(900)
  order.move(CHANNEL, toTop(2))
  list(1, 2, 3, 4)
  expect(shown()).toEqual([2, 3, 1, 4])
  serve(4, 1, 2, 3)
  await vi.advanceTimersByTimeAsync(100)
  expect(saved()).toEqual([[2, 3, 4, 1]])
  await vi.advanceTimersByTimeAsync(5000)
  expect(saved()).toHaveLength(1)
  expect(shown()).toEqual([2, 3, 4, 1])
})

test.each([
  ['refused', () => Promise.resolve(answer(500))],
  ['without an answer', () => Promise.reject(new Error('offline'))],
])('a save %s goes back; what was moved meanwhile is saved after it', async (_case, reply) => {
  let answerFirst = () => {}
  const first = new Promise<void>((resolve) => {
    answerFirst = resolve
  })
  post.mockImplementationOnce(() => first.then(reply))
  post.mockResolvedValueOnce(answer(0))
  order.move(CHANNEL, toTop(3))
  await vi.advanceTimersByTimeAsync(1000)
  order.move(CHANNEL, toTop(2))
  await vi.advanceTimersByTimeAsync(3000)
  expect(saved()).toEqual([[3, 1, 2]])
  answerFirst()
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([2, 1, 3])
  await vi.advanceTimersByTimeAsync(1000)
  expect(saved()[1]).toEqual([2, 1, 3])
})
