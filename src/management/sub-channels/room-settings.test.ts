import { expect, test, vi } from 'vitest'
import { RoleGroupType } from '#common/identity-groups'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { refusalOf, type Tab, toNewSubChannel, untouched } from './new-room'
import {
  changedBy,
  groupsToChoose,
  type SubChannelSettingData,
  toRecord,
  withFixed,
} from './room-settings'
import { formatSourceSummary } from './source-summary'

vi.mock('../../channels/common-services', () => ({
  CommonServices: class {
    serverNow = () => Date.parse('2020-01-02T12:00')
  },
}))

const access = {
  allOpenSwitch: 1,
  all: [
    { identityGroupId: '1', identityGroupName: '频道主', identityGroupType: 1, noEdit: true },
    { identityGroupId: '9', identityGroupName: '裁判组', identityGroupType: 6 },
  ],
  selected: ['1'],
}

const data: SubChannelSettingData = {
  secondChannelName: '闲聊大厅',
  secondChannelType: 1,
  secondChannelBizType: 1,
  groupId: 3,
  groupList: [
    { groupId: 0, groupName: '' },
    { groupId: 3, groupName: '日常' },
  ],
  password: '1234',
  viewIdentities: { ...access, allOpenSwitch: 0, selected: ['1', '9'] },
  speakIdentities: access,
}

test('what was not changed is sent as it was, but for the own notice switch', () => {
  const record = toRecord(data, { name: '大厅' })
  expect(record).toMatchObject({ name: '大厅', groupId: 3, password: '1234' })
  expect(record.permissionArray).toEqual([
    { type: 1, identityGroupList: ['1', '9'] },
    { type: 2, identityGroupList: [] },
  ])
  expect(record).not.toHaveProperty('notifyStatus')
  // A room without a limit would take one person.
  expect(record.maxPeopleNum).toBeUndefined()
  expect(toRecord(data, { notifyStatus: 0 })).toHaveProperty('notifyStatus', 0)
  const onTop = { ...data, top: 1, topExpireTime: '2020-01-02' }
  expect(toRecord(onTop, { name: '大厅' })).toMatchObject({ top: 1 })
  expect(toRecord({ ...onTop, topExpireTime: '2020-01-01' }, {})).toMatchObject({ top: 0 })
  const posts = { ...data, secondChannelType: 2, secondChannelBizType: 8 }
  expect(toRecord(posts, { topics: [{ id: 5, name: '桌游' }] })).toMatchObject({
    bizType: 8,
    matchTopicIds: '[5]',
    matchPublisherIds: '[]',
  })
})

test('what is tried and taken back undoes nothing that another manager has changed', () => {
  const tried = { name: '大厅', password: '1234', rights: { 1: ['9', '1'], 2: ['1'] } }
  expect(changedBy(tried, data, data)).toEqual({ name: '大厅', rights: { 2: ['1'] } })
})

test.each([
  { chosen: ['1', '9', '7'], now: ['1'], saved: ['1', '7'] },
  { chosen: ['1'], now: ['1', '9', '7'], saved: ['1', '7'] },
  { chosen: [], now: ['1'], saved: [] },
])('of the groups 1 and 9, $chosen are chosen while $now have been saved', (each) => {
  const newest = { ...data, viewIdentities: { ...access, allOpenSwitch: 0, selected: each.now } }
  expect(changedBy({ rights: { 1: each.chosen } }, data, newest).rights).toEqual({ 1: each.saved })
})

test('topics that another manager has added or removed stay so', () => {
  const topics = (...ids: number[]) => ids.map((id) => ({ id, name: `话题${id}` }))
  const withTopics = (...ids: number[]) => ({ ...data, matchTopicList: topics(...ids) })
  const changed = changedBy({ topics: topics(1, 2, 5) }, withTopics(1, 2, 3), withTopics(1, 3, 4))
  expect(changed.topics).toEqual(topics(1, 4, 5))
})

test('a right that is limited always names those who have it in any case', () => {
  expect(withFixed(access, [])).toEqual(['1'])
  expect(withFixed(access, ['9', '1'])).toEqual(['9', '1'])
})

test('a room leaves its group only for another', () => {
  expect(groupsToChoose(data)).toEqual([{ value: 3, text: '日常' }])
  expect(groupsToChoose({ ...data, groupId: 0 })).toHaveLength(2)
})

const room = { ...untouched, name: '四号桌', groupId: 3 }
const referees = { identityGroupId: '9', type: RoleGroupType.GROUP_TYPE_DIY } as IdentityGroupItem
const admins = { type: RoleGroupType.GROUP_TYPE_SUB_ADMIN } as IdentityGroupItem

test.each<[Tab, object, string | undefined]>([
  ['chat', {}, undefined],
  ['chat', { name: ' ' }, '请输入子频道名称'],
  ['voice', { password: '12a' }, '口令仅支持6位以内纯数字'],
  ['live', { password: '12a', liveRoomId: 7 }, undefined],
  ['live', {}, '请确定直播间号'],
  ['live', { hasSeveralLiveRooms: true }, '直播间设置只能二选一'],
  ['live', { hasSeveralLiveRooms: true, roomIds: '7', cate2Id: 2 }, '直播间设置只能二选一'],
  ['live', { hasSeveralLiveRooms: true, cate2Id: 2 }, undefined],
])('a new room on the tab %s with %o: %s', (tab, typed, refusal) => {
  expect(refusalOf(tab, { ...room, ...typed })).toBe(refusal)
})

test('of a new room only what its tab offers is sent', () => {
  const typed = {
    ...room,
    password: '12',
    viewers: [admins, referees],
    speakers: [referees],
    writers: [],
    top: 1,
    topExpireTime: '2030-01-01',
    hasSeveralLiveRooms: true,
    liveRoomId: 7,
    roomIds: '7,8',
  }
  expect(toNewSubChannel('voice', typed)).toEqual({
    name: '四号桌',
    intro: '',
    groupId: 3,
    password: '12',
    slowSpeedMode: 0,
    maxPeopleNum: 10,
    permissionList: [
      { type: 1, identityGroupList: ['9'] },
      { type: 2, identityGroupList: [] },
    ],
    extra: { type: 3 },
  })
  const several = toNewSubChannel('live', typed)
  expect(several).toMatchObject({ top: 1, extra: { type: 6, bizType: 13, roomIds: '7,8' } })
  expect(several).toMatchObject({ password: '', slowSpeedMode: 0 })
  expect(several.permissionList).toEqual([{ type: 1, identityGroupList: [] }])
  expect(toNewSubChannel('live', { ...typed, cate2Id: 2 })).not.toHaveProperty('top')
})

test.each([
  [[], '#', '无'],
  [['桌游'], '#', '#桌游#'],
  [['甲', '乙', '丙'], '', '甲等 3 个'],
])('%j in short', (names, affix, summary) => {
  const sources = names.map((name, id) => ({ id, name }))
  expect(formatSourceSummary(sources, affix)).toBe(summary)
})
