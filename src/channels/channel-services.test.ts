import { expect, test, vi } from 'vitest'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { createStore } from '../start/create-store'
import { userHttp } from '../webapi/http'
import { ChannelServices } from './channel-services'
import { selectMyUserData } from './me/my-user-data'
import { channelSlice } from './visit/visited-channel'

const noAnswer = vi.hoisted(() => async () => undefined)
vi.mock('../webapi/http', () => ({
  http: { get: noAnswer },
  userHttp: { get: vi.fn(noAnswer) },
}))
vi.mock('../components/ToastHost/notify', () => ({ notify: vi.fn() }))
vi.mock('../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../im/tim-services', () => ({
  TimServices: class {
    updateChannelMessageCount() {}
  },
}))
vi.stubGlobal('api', { logToFile: vi.fn(), tray: { removeMsg: async () => {} } })
vi.stubGlobal('window', new EventTarget())

const { store } = createStore()
const service = new ChannelServices()

test('of two changes while the server is away, only the newest brings the rooms, and none an alarm', async () => {
  vi.useFakeTimers()
  store.dispatch(channelSlice.actions.hasEnterChannel({ firstChannelId: 8, secondChannelId: 1 }))
  const loads = [service.getLv2ChannelList(8, true), service.getLv2ChannelList(8, true)]
  await vi.advanceTimersByTimeAsync(0)
  const rooms = { error: 0, data: { firstChannelId: 8, userSecondChannelList: [] } } as ApiEnvelope
  vi.mocked(userHttp.get).mockResolvedValue(rooms)
  await vi.advanceTimersByTimeAsync(2000)
  expect(await Promise.all(loads)).toEqual([undefined, rooms])
  expect(notify).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('a list of rooms that comes after a newer one changes nothing', async () => {
  let answer = (_reply: ApiEnvelope) => {}
  const late = new Promise<ApiEnvelope>((resolve) => {
    answer = resolve
  })
  const rooms = { error: 0, data: { firstChannelId: 8 } } as ApiEnvelope
  vi.mocked(userHttp.get).mockReturnValueOnce(late).mockResolvedValue(rooms)
  const loads = [service.getLv2ChannelList(8, true), service.getLv2ChannelList(8, true)]
  expect(await loads[1]).toBe(rooms)
  answer(rooms)
  expect(await loads[0]).toBeUndefined()
})

test('a list of rooms waits no longer than a moment for extras that hang', async () => {
  vi.useFakeTimers()
  const rooms = { error: 0, data: { firstChannelId: 8 } } as ApiEnvelope
  vi.mocked(userHttp.get).mockImplementation((path, { options } = {}) =>
    path.endsWith('ExtInfo')
      ? new Promise((_, reject) => setTimeout(reject, options?.timeout))
      : (Promise.resolve(rooms) as never),
  )
  const show = vi.fn()
  service.getLv2ChannelList(8).then(show)
  await vi.advanceTimersByTimeAsync(2000)
  expect(show).toHaveBeenCalledWith(rooms)
  vi.useRealTimers()
})

test('a list of rooms that fails again is told once', async () => {
  vi.mocked(userHttp.get).mockResolvedValue({ error: 500, msg: '系统繁忙' } as ApiEnvelope)
  await service.getLv2ChannelList(8)
  await service.getLv2ChannelList(8)
  expect(notify).toHaveBeenCalledExactlyOnceWith('info', '系统繁忙')
})

test('posts, reactions and groups of the room are asked for again after an outage', async () => {
  vi.useFakeTimers()
  store.dispatch(channelSlice.actions.hasEnterChannel({ firstChannelId: 8, secondChannelId: 1 }))
  vi.mocked(userHttp.get).mockResolvedValue({ error: 500 } as ApiEnvelope)
  service.getSubChannelMessageUnread(8)
  service.getReactionEmotion()
  service.getLv2IdentityGroupAll(1)
  await vi.advanceTimersByTimeAsync(0)
  const posts = [{ secondChannelId: 1, timestamp: 5 }]
  const groups = [{ identityGroupId: 7 }]
  vi.mocked(userHttp.get).mockImplementation(async (path) => {
    if (path.endsWith('identityGroup/all')) return { error: 0, data: groups } as never
    const data = path.endsWith('first/unread') ? posts : { emoList: ['👍'] }
    return { error: 0, data } as never
  })
  await vi.advanceTimersByTimeAsync(2000)
  expect(selectMyUserData(store.getState())).toMatchObject({
    postSubChannelTimeStamp: { 1: 5 },
    reactionEmotionList: ['👍'],
  })
  expect(store.getState().channel.channelIdentities.ids).toEqual(['7'])
  vi.useRealTimers()
})
