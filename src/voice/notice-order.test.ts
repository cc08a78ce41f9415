import { expect, test } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { NoticeOrder } from './notice-order'

const { MuteChange, VoiceUserListChanged, VoiceUserOut, VoiceUserIdentityChange } = EnumBizType
const came = (uid: number, time?: number) => ({
  type: VoiceUserListChanged,
  notice: { ...(time !== undefined && { time }), voiceUserInfo: { userInfo: { uid } } },
})
const left = (uid: number, time: number, secondChannelId?: number) => ({
  type: VoiceUserOut,
  notice: { time, ...(secondChannelId && { secondChannelId }), voiceUserInfo: { uid } },
})
const muted = (uid: number, time: number) => ({ type: MuteChange, notice: { time, uid } })
const changed = (time: number) => ({ type: VoiceUserIdentityChange, notice: { time } })

test.each([
  ['a leave that comes after a newer entry', [came(1, 20), left(1, 10)], [true, false]],
  ['an entry that comes after a newer leave', [left(1, 20), came(1, 10)], [true, false]],
  ['what concerns another person', [came(1, 20), came(2, 10)], [true, true]],
  ['a speaker that another person has turned off', [muted(1, 20), muted(2, 10)], [true, true]],
  ['a leave of the room before', [came(1, 20), left(1, 10, 5)], [true, true]],
  ['an older change of standing', [changed(20), changed(10), changed(20)], [true, false, true]],
  ['notices without a time', [came(1, 20), came(1)], [true, true]],
])('%s', (_case, notices, expected) => {
  const order = new NoticeOrder()
  expect(notices.map(({ notice, type }) => order.accepts(notice, type))).toEqual(expected)
})
