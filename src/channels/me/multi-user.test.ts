import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { myUserInfoSlice } from '../../signin/my-user-info'
import { createStore } from '../../start/create-store'
import { getBrowerHistoryFromStorage, getPostSubChannelRedDotTime } from '../visit/browse-storage'
import { multiUserSlice } from './multi-user'
import { selectMyUserData } from './my-user-data'

const stored = new Map<string, string>()
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
})

const { store } = createStore()
const { actions } = multiUserSlice
const uid = 7
const mine = () => selectMyUserData(store.getState())

beforeAll(() => void store.dispatch(myUserInfoSlice.actions.updateMyUID(uid)))
afterEach(() => void vi.useRealTimers())

test('the first channels of a new user are kept, and those of an incomplete record', () => {
  const { reducer } = multiUserSlice
  const load = (state?: ReturnType<typeof reducer>) =>
    reducer(
      state,
      actions.updateManyForUserFirstChannels({ uid: 8, firstChannels: [{ firstChannelID: 5 }] }),
    ).entities[8]
  expect(load()).toMatchObject({ userFirstChannels: { ids: [5] }, firstChannelIDs: [] })
  const old = { uid: 8, firstChannelIDs: [4] } as never
  expect(load({ ids: ['8'], entities: { 8: old } })).toMatchObject({
    userFirstChannels: { ids: [5] },
    firstChannelIDs: [4],
  })
})

test('joined channels keep the user’s order without repeats', () => {
  store.dispatch(actions.setFirstChannelIDs({ uid, ids: [1, 2, 1] }))
  store.dispatch(actions.appendFirstChannelIDs({ uid, ids: [3, 1] }))
  expect(mine()?.firstChannelIDs).toEqual([1, 2, 3])
  store.dispatch(actions.unshiftFirstChannelIDs({ uid, ids: [3, 1] }))
  expect(mine()?.firstChannelIDs).toEqual([3, 1, 2])
  store.dispatch(actions.tryUnshiftOneIntoFirstChannelIDs({ uid, firstChannelId: 2 }))
  store.dispatch(actions.removeFirstChannelIDs({ uid, ids: ['1'] }))
  expect(mine()?.firstChannelIDs).toEqual([3, 2])
})

test('a ban holds in one channel, or without an id in every one', () => {
  const ban = (muteInfo: string, firstChannelId?: number) =>
    store.dispatch(
      actions.updateUserChannelInfo({ uid, firstChannelId, userChannelInfo: { muteInfo } }),
    )
  const bans = () =>
    Object.values(mine()?.userFirstChannels.entities ?? {}).map(({ muteInfo }) => muteInfo)
  ban('one hour', 5)
  ban('one day', 6)
  expect(bans()).toEqual(['one hour', 'one day'])
  ban('for ever')
  expect(bans()).toEqual(['for ever', 'for ever'])
})

test('browsed sub-channels are forgotten once their time is over', () => {
  vi.useFakeTimers({ now: 100_000 })
  const browse = (secondChannelID: number, expiredAt: number) =>
    store.dispatch(
      actions.upsertSubChannelBrowerHistory({ uid, historyList: [{ secondChannelID, expiredAt }] }),
    )
  browse(1, 99)
  browse(2, 100)
  browse(3, 3700)
  expect(mine()?.secondChannelBrowerHistory.ids).toEqual([2, 3])
})

test('the last visit can be read before the store is restored', () => {
  const visit = (user: number) =>
    store.dispatch(
      actions.recordLastestChannelBrowerHistoryForJoinedChannel({
        uid: user,
        firstChannelID: 5,
        secondChannelID: 9,
      }),
    )
  visit(uid)
  expect(getBrowerHistoryFromStorage(String(uid))).toEqual({ fid: 5, sid: 9 })
  for (let user = 100; user < 150; user += 1) visit(user)
  expect(getBrowerHistoryFromStorage(uid)).toBeUndefined()
  visit(uid)
  expect(getBrowerHistoryFromStorage(uid)).toEqual({ fid: 5, sid: 9 })
  stored.set('ZVCHANNEL_BROWER_HISTORY', 'damaged')
  expect(getBrowerHistoryFromStorage(uid)).toBeUndefined()
})

test('opening a post sub-channel hides its red dot until the next post', () => {
  store.dispatch(actions.updatePostSubChannelTimeStamp({ uid, data: { 31: 1000 } }))
  store.dispatch(actions.clearPostSubChannelTimeStamp({ uid, subChannelIds: [31, 32] }))
  expect(mine()?.postSubChannelTimeStamp).toEqual({ 31: 1001, 32: 0 })
  expect([31, 32].map(getPostSubChannelRedDotTime)).toEqual([1001, 0])
})

test('the guide of a new channel ends with its last step', () => {
  const guide = () => mine()?.guideForNewChannel?.[5]
  const advance = (stepField: 'init' | 'step1' | 'step2' | 'step3' | 'step4') =>
    store.dispatch(
      actions.updateGuideForNewChannel({ uid, firstChannelId: 5, stepField, result: true }),
    )
  advance('step1')
  expect(guide()).toBeUndefined()
  for (const step of ['init', 'step1', 'step2', 'step3'] as const) advance(step)
  expect(guide()).toMatchObject({ step3: { finished: true }, step4: { finished: false } })
  advance('step4')
  expect(guide()).toBeUndefined()
})
