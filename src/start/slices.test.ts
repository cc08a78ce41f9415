import { expect, test } from 'vitest'
import { permissionSlice } from '../channels/me/permissions'
import { topMessageSlice } from '../chat/pins/top-message'
import { robotSlice } from '../chat/robots/robots'
import { memberListSlice } from '../members/member-list'
import type { ChatListMessage } from '../messages/chat-list-message'
import { voiceContentSlice } from '../voice/voice-room'

interface Slice<State> {
  reducer(state: State | undefined, action: { type: string }): State
}

const run = <State>({ reducer }: Slice<State>, ...steps: { type: string }[]) =>
  steps.reduce<State>(reducer, reducer(undefined, { type: '' }))

test('rights are what the server grants, and nothing is left of earlier ones', () => {
  const { setLv1ChannelPermissionData: grant } = permissionSlice.actions
  const first = grant(['permission.firstChannel.closeChannel', 'permission.of.tomorrow'])
  const flags = run(permissionSlice, first).lv1ChannelPermissionData
  expect(flags).toMatchObject({ more: false, closeChannel: true, notfound: true })
  const later = run(permissionSlice, first, grant(['permission.firstChannel.more']))
  expect(later.lv1ChannelPermissionData).toEqual({
    ...run(permissionSlice).lv1ChannelPermissionData,
    more: true,
  })
})

test('earlier pins stay unique and go by sequence number', () => {
  const message = (sequence: number) => ({ ID: `m${sequence}`, sequence }) as ChatListMessage
  const { addHistoryPage, delSeq, updateCurrent, updateCurrentData } = topMessageSlice.actions
  const page = (...topMsgSeq: number[]) =>
    addHistoryPage({ topMsgSeq, messages: topMsgSeq.map(message), total: 4 })
  const pin = (msgSeq: number) => [updateCurrent({ msgSeq }), updateCurrentData([message(msgSeq)])]
  const steps = [...pin(9), page(3, 2), ...pin(2), page(3, 1)]
  const state = run(topMessageSlice, ...steps)
  expect(state.topMsgSeq).toEqual([9, 3, 1])
  expect(state.topMessageList.map(({ ID }) => ID)).toEqual(['m9', 'm3', 'm1'])
  expect(run(topMessageSlice, ...steps, delSeq(3))).toMatchObject({ topMsgSeq: [9, 1], total: 3 })
})

test('members are listed once, and a search leaves only what it found', () => {
  const { addDataToSubGroup, delDataFromSubGroup, addDataToSearchList } = memberListSlice.actions
  const add = (groupId: number, ...uids: string[]) =>
    addDataToSubGroup({ groupId, data: uids.map((hashUid) => ({ hashUid })) })
  const steps = [
    addDataToSubGroup({ groupId: 1, data: { hashUid: 'a' } }),
    add(1, 'a', 'c', 'c'),
    add(2, 'b'),
    delDataFromSubGroup({ groupId: 2, hashUid: 'b' }),
  ]
  expect(run(memberListSlice, ...steps).dataSource).toEqual({
    1: [{ hashUid: 'a' }, { hashUid: 'c' }],
    2: [],
  })
  const searches = ['c', 'd'].map((hashUid) => addDataToSearchList({ data: [{ hashUid }] }))
  expect(run(memberListSlice, ...steps, ...searches).dataSource).toEqual({
    0: [{ hashUid: 'c' }, { hashUid: 'd' }],
  })
})

test('a voice room that is told the same again does not change', () => {
  const actions = voiceContentSlice.actions
  const member = { uid: 7, nickname: '林', voiceStatus: 1 }
  const tell = () => [
    actions.updateUserInfo({ 7: { ...member } }),
    actions.updateVoiceList([7]),
    actions.updateChallenInfo({ channelBanStatus: 0 }),
    actions.safeUpdateManyUserInfo({ changes: { 7: { voiceStatus: 1 } } }),
  ]
  const told = run(voiceContentSlice, ...tell())
  expect(told).toMatchObject({ userInfo: { 7: member }, userList: [7] })
  expect(tell().reduce(voiceContentSlice.reducer, told)).toBe(told)
})

test('commands know their robot and where they are offered', () => {
  const robot = { id: 4, cmdList: [{ name: '/roll' }] }
  const { showRobotListPop } = robotSlice.actions
  const state = run(
    robotSlice,
    showRobotListPop({ robotList: [robot, { id: 5 }], secondChannelId: 9 }),
  )
  expect(state.cmdList).toEqual([{ name: '/roll', targetRobot: { id: 4 }, secondChannelId: 9 }])
})
