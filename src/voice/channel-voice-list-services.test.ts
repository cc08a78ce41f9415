import type { Subject } from 'rxjs'
import { expect, test, vi } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import type { ApiEnvelope } from '#common/webapi/types'
import { createStore } from '../start/create-store'
import { channelNicknameChanged } from '../store/page-actions'
import { userHttp } from '../webapi/http'
import { ChannelVoiceListServices } from './channel-voice-list-services'
import { selectAllConnectUsers, voiceChannelControlPanelSlice } from './voice-connection'

const notices = vi.hoisted(() => new Map<number, Subject<object>>())
vi.mock('../im/tim-services', async () => {
  const { Subject } = await import('rxjs')
  return {
    TimServices: class {
      getSYSObservable = (type: number) => {
        notices.set(type, notices.get(type) ?? new Subject())
        return notices.get(type)
      }
    },
  }
})
vi.stubGlobal('window', new EventTarget())
vi.mock('../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../webapi/http', () => ({
  http: { get: async () => undefined },
  userHttp: { get: vi.fn(), post: vi.fn() },
}))

const { store } = createStore()
const list = new ChannelVoiceListServices()
const shown = () => store.getState().voiceContentStore

/** Answers the oldest request that waits. */
const waiting: ((uids: number[]) => void)[] = []
vi.mocked(userHttp.post).mockImplementation(
  () =>
    new Promise((resolve) =>
      waiting.push((uids) => {
        const userInfos = uids.map((uid) => ({ uid, isOnWheat: 1, voiceStatus: 1 }))
        resolve({ error: 0, data: { voiceUserInfo: { userInfos } } } as unknown as ApiEnvelope)
      }),
    ),
)
const answer = async (...uids: number[]) => {
  waiting.shift()?.(uids)
  await vi.waitFor(() => {})
}
const room = (secondChannelId: number) => ({ firstChannelId: 5, secondChannelId })

test('the list is that of the room that is shown, and as new as the last wish for it', async () => {
  list.init(room(51))
  list.init(room(52))
  await answer(1, 2)
  expect(shown()).toMatchObject({ userList: [], isRequesting: true })

  list.getFirstChannelList()
  list.getFirstChannelList()
  await answer(3)
  expect(shown().userList).toEqual([3])
  await answer(3, 4)
  expect(shown()).toMatchObject({ userList: [3, 4], isRequesting: false })
  expect(waiting).toEqual([])
})

test('people come, go and are muted without another request, unless somebody was missed', async () => {
  let time = 0
  const tell = (type: EnumBizType, data: object) =>
    notices.get(type)?.next({ ...room(52), time: ++time, ...data })
  const come = (uid: number, total: number) =>
    tell(EnumBizType.VoiceUserListChanged, { voiceUserInfo: { total, userInfo: { uid } } })
  come(5, 3)
  tell(EnumBizType.VoiceUserOut, { voiceUserInfo: { uid: 3 } })
  tell(EnumBizType.VoiceStatusChanged, { status: 2, excludeUids: ['5'] })
  tell(EnumBizType.MuteChange, { uid: 5, isMute: 1 })
  expect(shown()).toMatchObject({
    userList: [4, 5],
    userInfo: { 4: { voiceStatus: 0 }, 5: { isMute: 1 } },
    channelInfo: { channelBanStatus: 2 },
  })
  expect(waiting).toEqual([])
  come(6, 9)
  expect(waiting).toHaveLength(1)
})

test('whoever gives up his nickname in the channel has none on the stage', () => {
  const call = (channelNickname: string) =>
    store.dispatch(channelNicknameChanged({ uid: '5', firstChannelId: 5, channelNickname }))
  call('诗人')
  expect(shown().userInfo[5]).toMatchObject({ channelNickname: '诗人' })
  call('')
  expect(shown().userInfo[5]).toMatchObject({ channelNickname: '' })
})

test('an answer that is older than a notice brings nobody back, and hides nobody', async () => {
  const { activeControlPanel } = voiceChannelControlPanelSlice.actions
  store.dispatch(activeControlPanel({ fid: 5, sid: 54 }))
  waiting.length = 0
  list.init(room(54))
  await answer(1, 2, 3)
  list.getFirstChannelList()
  notices.get(EnumBizType.VoiceUserOut)?.next({ ...room(54), voiceUserInfo: { uid: 2 } })
  await answer(1, 2, 3)
  await answer(1, 3)
  expect(shown().userList).toEqual([1, 3])
  expect(selectAllConnectUsers(store.getState()).map(({ uid }) => uid)).toEqual([1, 3])
})

test('a list that nobody answers is asked for again until it is there', async () => {
  vi.useFakeTimers()
  waiting.length = 0
  vi.mocked(userHttp.post).mockRejectedValueOnce(new Error('offline'))
  await list.init(room(53))
  expect(shown()).toMatchObject({ userList: [], isUnanswered: true })
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  await answer(7)
  expect(shown()).toMatchObject({ userList: [7], isRequesting: false, isUnanswered: false })
  expect(waiting).toEqual([])
})
