import { expect, test, vi } from 'vitest'
import type { ApiEnvelope } from '#common/webapi/types'
import { myUserInfoSlice } from '../../signin/my-user-info'
import { createStore } from '../../start/create-store'
import { userHttp } from '../../webapi/http'
import { NotifyConfigService } from './notify-config-service'

vi.mock('../../webapi/http', () => ({ userHttp: { get: vi.fn() } }))
vi.mock('../../im/tim-services', () => ({
  TimServices: class {
    updateChannelMessageCount() {}
  },
}))
vi.mock('../../store/storage-service', () => ({
  StorageService: class {
    #items = new Map<string, unknown>()
    getItem = async (key: string, fallback: unknown) => [this.#items.get(key) ?? fallback]
    setItem = async (key: string, value: unknown) => void this.#items.set(key, value)
  },
}))
vi.stubGlobal('api', {
  updateUserIdentityIdList: vi.fn(),
  toggleTaskFlicker: vi.fn(),
  setNotifyDot: vi.fn(),
})
vi.stubGlobal('window', new EventTarget())

const { store } = createStore()
const service = new NotifyConfigService()
const switchOf = (sid: number) =>
  store.getState().common.config.secondChannelConfig[sid]?.notifyStatus

const answer = (data: object) =>
  vi.mocked(userHttp.get).mockResolvedValueOnce({ error: 0, data } as ApiEnvelope)
const channel = (sid: number, status: number) => ({ secondChannelStatusMap: { [sid]: status } })

test('a load for one channel hides no change of the others from the next one for all', async () => {
  answer({ opTime: 7, channelInfos: { 1: channel(11, 1), 2: channel(21, 1) } })
  await service.loadAllNotifyStateConfig()
  answer({ opTime: 9, channelInfos: { 1: channel(11, 0) } })
  await service.updateChannelNotifyStateByFirstChannelID(1)
  expect([switchOf(11), switchOf(21)]).toEqual([0, 1])

  answer({ opTime: 9, channelInfos: { 2: channel(21, 0) } })
  await service.loadAllNotifyStateConfig()
  expect(vi.mocked(userHttp.get).mock.lastCall?.[1]).toMatchObject({ params: { opTime: 7 } })
  expect([switchOf(11), switchOf(21)]).toEqual([0, 0])
  answer({ opTime: 9 })
  await service.loadAllNotifyStateConfig()
  expect([switchOf(11), switchOf(21)]).toEqual([0, 0])
})

test('a server that gives no answer at the sign-in is asked again', async () => {
  store.dispatch(myUserInfoSlice.actions.updateLoginState({ token: 't', uid: 30010001 }))
  vi.useFakeTimers()
  vi.mocked(userHttp.get).mockClear().mockRejectedValueOnce(new Error('No answer'))
  await service.loadAllNotifyStateConfig()
  expect(switchOf(31)).toBeUndefined()
  answer({ opTime: 1, channelInfos: { 3: channel(31, 1) } })
  await vi.advanceTimersByTimeAsync(2000)
  expect(switchOf(31)).toBe(1)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(userHttp.get).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
