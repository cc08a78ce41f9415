import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { INVALID_CHANNEL_ID } from '#common/channel-ids'
import { permissionSlice } from '../channels/me/permissions'
import { memberListStatusSlice } from '../channels/member-list-status'
import { configSlice } from '../channels/notify/channel-config'
import { myMessageHintSlice } from '../channels/rooms/my-message-hints'
import { mySubChannelMsgsSlice } from '../channels/rooms/my-sub-channel-messages'
import { selectCurrentVisitChannelID } from '../channels/visit/current-visit'
import { channelSlice } from '../channels/visit/visited-channel'
import { discoverSlice } from '../discovery/discover'
import { myGroupSlice } from '../im/my-groups'
import { myUserInfoSlice } from '../signin/my-user-info'
import { voiceChannelControlPanelSlice } from '../voice/voice-connection'
import { titleBarSlice } from '../window/title-bar'
import { createStore, type RootState } from './create-store'

const api = {
  toggleTaskFlicker: vi.fn(),
  setNotifyDot: vi.fn(),
  maxmumWindow: vi.fn(),
  unmaxmumWindow: vi.fn(),
}
beforeAll(() => void vi.stubGlobal('api', api))
afterEach(() => vi.clearAllMocks())

const { store } = createStore()

test('a sign-out while the page runs clears what belonged to the user', () => {
  const { updateLoginState } = myUserInfoSlice.actions
  store.dispatch(
    updateLoginState({ token: 't', uid: 7, nickname: '林', did: 'device', isInit: true }),
  )
  store.dispatch(configSlice.actions.updateFirstChannelConfig({ 5: { identityList: [1] } }))
  expect(store.getState().user.myUserInfo).toMatchObject({ loginStatus: 'success', uid: 7 })

  store.dispatch(updateLoginState({ token: '', did: 'device' }))
  const { user, common } = store.getState()
  expect(user.myUserInfo).toMatchObject({ loginStatus: 'failed', uid: '', did: 'device' })
  expect(common.config.firstChannelConfig).toEqual({})
  expect(api.toggleTaskFlicker).toHaveBeenCalledWith(false)
  expect(api.setNotifyDot).toHaveBeenCalledWith({ type: 0, count: 0 })

  store.dispatch(updateLoginState({ token: 't', uid: 7 }))
  store.dispatch(myUserInfoSlice.actions.logout())
  expect(store.getState().user.myUserInfo).toMatchObject({
    loginStatus: 'idle',
    uid: '',
    token: '',
  })
})

test('whoever signs in over another user finds nothing of the last one', () => {
  const { updateLoginState, updateUserInfo } = myUserInfoSlice.actions
  const others = ({ user: { myUserInfo: _, ...user }, ...state }: RootState) => ({ ...state, user })
  store.dispatch(updateLoginState({ token: 'a', uid: 7 }))
  const before = others(store.getState())
  const left = [
    updateUserInfo({ nickname: '林', timUid: 'lin' }),
    configSlice.actions.updateFirstChannelConfig({ 5: { identityList: [1] } }),
    titleBarSlice.actions.setUnReadNum(3),
    permissionSlice.actions.setLv1ChannelPermissionData(['permission.firstChannel.more']),
    mySubChannelMsgsSlice.actions.upsertManySubChannelMsgs([{ id: 9, unreadCount: 1 }]),
    myMessageHintSlice.actions.initMyMsgHint(9),
    memberListStatusSlice.actions.setMemberListStatus(0),
    myGroupSlice.actions.initAllGroupList([{ groupID: 'g' }]),
    discoverSlice.actions.resetAll([{ firstChannelId: 5, type: 2, isJoin: 1 }]),
  ]
  for (const action of left) store.dispatch(action)
  const filled = others(store.getState())

  store.dispatch(updateLoginState({ token: 'renewed', uid: '7' }))
  expect(store.getState().user.myUserInfo).toMatchObject({ token: 'renewed', nickname: '林' })
  expect(others(store.getState())).toEqual(filled)

  store.dispatch(updateLoginState({ token: 'b', uid: 8 }))
  expect(store.getState().user.myUserInfo).toMatchObject({ token: 'b', nickname: '' })
  expect(store.getState().user.myUserInfo).not.toHaveProperty('timUid')
  expect(others(store.getState())).toEqual(before)
})

test('the IM client learns what the user is called', () => {
  const updateLoginInfo = vi.fn()
  vi.stubGlobal('pcim', { updateLoginInfo })
  const { logout, updateTimUid, updateUserInfo } = myUserInfoSlice.actions
  store.dispatch(logout())
  store.dispatch(updateTimUid('lin'))
  expect(updateLoginInfo).toHaveBeenLastCalledWith({ timUid: 'lin' })
  store.dispatch(updateUserInfo({ uName: 'l', nickname: '林' }))
  expect(updateLoginInfo).toHaveBeenLastCalledWith({ timUid: 'lin', nickname: '林' })
})

test('the window follows the title bar', () => {
  const { toggleMaximized, setWindowActive } = titleBarSlice.actions
  store.dispatch(toggleMaximized())
  store.dispatch(toggleMaximized())
  store.dispatch(setWindowActive(false))
  expect(api.maxmumWindow).toHaveBeenCalledOnce()
  expect(api.unmaxmumWindow).toHaveBeenCalledOnce()
  expect(api.toggleTaskFlicker).not.toHaveBeenCalled()
})

test('a channel counts as entered only once that has completed, also on the way to the next', () => {
  const { reducer, actions } = channelSlice
  const [first, second] = [{ firstChannelId: 5, secondChannelId: 1 }, { firstChannelId: 6 }]
  const entered = reducer(undefined, actions.hasEnterChannel(first))
  expect(entered).toMatchObject({ ...first, isEntered: true })
  expect(reducer(entered, actions.willEnterChannel(second))).toMatchObject({
    ...second,
    secondChannelId: INVALID_CHANNEL_ID,
    isEntered: false,
  })
})

test('the voice room that is shown counts as joined once the connection stands', () => {
  const { activeControlPanel, connectSuccess } = voiceChannelControlPanelSlice.actions
  const isJoined = () => selectCurrentVisitChannelID(store.getState()).isJoinedVoiceChannel
  const visit = (secondChannelId: number) =>
    store.dispatch(channelSlice.actions.hasEnterChannel({ firstChannelId: 5, secondChannelId }))
  visit(51)
  store.dispatch(activeControlPanel({ fid: 5, sid: 51 }))
  expect(isJoined()).toBe(false)
  store.dispatch(connectSuccess())
  expect(isJoined()).toBe(true)
  visit(52)
  expect(isJoined()).toBe(false)
})

test('a bulk load of users never replaces newer data, a single record does', () => {
  const { reducer, actions } = channelSlice
  const newer = { hashUid: 'a', nick: '新名', time: 20 }
  const load = (state: ReturnType<typeof reducer>, payload: typeof newer | object[]) =>
    reducer(state, actions.updateUserProp(payload as never))
  let state = load(reducer(undefined, { type: '' }), newer)
  state = load(state, [
    { hashUid: 'a', nick: '旧名', time: 10 },
    { hashUid: 'a', nick: '旧名' },
  ])
  expect(state.cacheUserProp.a?.nick).toBe('新名')
  state = load(state, [{ hashUid: 'a', avatar: 'x', time: 30 }])
  expect(state.cacheUserProp.a).toEqual({ ...newer, avatar: 'x', time: 30 })
  state = reducer(state, actions.updateUserProp({ hashUid: 'a', nick: '改名' }))
  expect(state.cacheUserProp.a?.nick).toBe('改名')
})

test('settings of sub-channels go by id, whether it comes as a number or as text', () => {
  const { reducer, actions } = configSlice
  const entries = {
    1: { parentChannelID: '5', secondChannelId: '1', canView: true },
    2: { parentChannelID: 5, canView: true },
    3: { parentChannelID: 6, secondChannelId: 3, canView: true },
  }
  const state = reducer(undefined, actions.updateSecondChannelConfig(entries))
  const left = (action: Parameters<typeof reducer>[1]) =>
    Object.entries(reducer(state, action).secondChannelConfig)
      .filter(([, { canView }]) => canView)
      .map(([id]) => id)
  expect(left(actions.removeSecondChannelByFirstChannelID({ firstChannelID: 5 }))).toEqual(['3'])
  expect(
    left(
      actions.removeNotEnabledSecondChannelConfig({
        firstChannelID: '5',
        enabledSecondConfigIds: [1, 2],
      }),
    ),
  ).toEqual(['1', '3'])
  expect(left(actions.clearSecondChannelViewPermitByFirstChannel({ firstChannelID: 5 }))).toEqual([
    '3',
  ])
})

test('what was read counts no more', () => {
  const { reducer, actions } = mySubChannelMsgsSlice
  const unread = { unreadCount: 5, atUnreadCount: 2, atUserUnreadCount: 1, groupAtInfoList: [{}] }
  const two = [10, 11].map((id) => ({ id, ...unread }))
  const before = reducer(undefined, actions.upsertManySubChannelMsgs(two))
  const { entities } = reducer(before, actions.clearMySubChannelAllAtInfo([10]))
  const read = { unreadCount: 0, atUnreadCount: 0, atUserUnreadCount: 0, groupAtInfoList: [] }
  expect([entities[10], entities[11]]).toMatchObject([read, unread])
})

test('a sub-channel has one record, whether its id comes as a number or as text', () => {
  const { upsertManySubChannelMsgs } = mySubChannelMsgsSlice.actions
  const { upsertMyMesssageHint } = myMessageHintSlice.actions
  store.dispatch(upsertManySubChannelMsgs([{ id: 9, atUnreadCount: 1 }]))
  store.dispatch(upsertManySubChannelMsgs([{ id: '9', unreadCount: 2 }]))
  store.dispatch(upsertMyMesssageHint({ id: 9, atMeMessageSeq: 1 }))
  store.dispatch(upsertMyMesssageHint({ id: '9', lotteryMessageSeq: 2 }))
  expect(store.getState().user).toMatchObject({
    mySubChannelMsgs: { ids: [9], entities: { 9: { atUnreadCount: 1, unreadCount: 2 } } },
    myMessageHint: { ids: [9], entities: { 9: { atMeMessageSeq: 1, lotteryMessageSeq: 2 } } },
  })
})

test('the anchor of the unread history is set once for each opening of the room', () => {
  const { reducer, actions } = myMessageHintSlice
  const { setMyHistorySeq, initMyMsgHint } = actions
  const unread = (unreadCount: number) =>
    setMyHistorySeq({ secondChannelID: 9, nextMessageSeq: 100, unreadCount })
  const run = (...steps: Parameters<typeof reducer>[1][]) =>
    steps.reduce(reducer, reducer(undefined, { type: '' })).entities[9]?.historyMessageSeq
  expect(run(unread(0))).toBeUndefined()
  expect(run(unread(5), unread(8))).toBe(95)
  expect(run(unread(5), initMyMsgHint(9), unread(8))).toBe(92)
})
