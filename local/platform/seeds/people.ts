/*
 * Creates the accounts that the other seeds refer to by uid, so it has to run before them. The
 * uids are fixed numbers shared through exports; the one for everywhere is only reserved here, and
 * many-rooms.ts adds that person.
 */
import type { Community } from './community'

export const DEMO_ACCOUNT = '林间小鹿'

export const lin = 30010001
export const xia = 30010002
export const ye = 30010003
export const admin = 30010004
export const phoneless = 30010011
export const muted = 30010014
export const visitor = 30010015
export const everywhere = 30010016

const ban = {
  reason: '多次发布广告',
  operate_time: '2024-05-06 12:30:00',
  expire_time: '2099-12-31 00:00:00',
}

/** One account for each thing that a sign-in or a message can lead to. */
export function people(community: Community): void {
  community.addPerson(lin, DEMO_ACCOUNT, { phone: '86 13800000001' })
  community.addPerson(xia, '夏天的汽水', { phone: '86 13800000002' })
  community.addPerson(ye, '夜里写诗', { phone: '1 2025550103' })
  community.addPerson(admin, '管理员小号', { phone: '86 13800000004' })
  community.addPerson(phoneless, '还没绑手机', {})
  community.addPerson(30010012, '被封的号', { phone: '86 13800000012', ban })
  community.addPerson(30010013, '不太安全的号', { phone: '86 13800000013', isAtRisk: true })
  community.addPerson(muted, '被禁言的号', { phone: '86 13800000014' })
  community.addPerson(visitor, '路过的人', { phone: '86 13800000015' })
  // A mute is kept in the state by uid, apart from the account, unlike the ban and the risk mark,
  // which go in through addPerson.
  community.state.mutes[muted] = { muteReason: '多次刷屏', muteTime: '永久', timeType: 1 }
}
