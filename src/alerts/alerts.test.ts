import { expect, test } from 'vitest'
import { TYPES } from '#common/im/types'
import type { ImMessage } from '../im/im-records'
import { shouldAlert } from './alert-rules'
import { summarize } from './red-dot'
import { transformMessageToTrayMessage } from './tray-text'

const reader = { timUid: 'me', identityList: [21, '22'] }
const group = (id: number) => `__kImSDK_MesssageAtCustom__I_${id}`
const describe = (message: Partial<ImMessage>) =>
  transformMessageToTrayMessage(
    { nick: '汽水', cloudCustomData: '', sequence: 5, ...message } as ImMessage,
    reader,
  )

test.each([
  [[], 0, ''],
  [['other', 'me', group(21)], 1, ''],
  [['other', group(22), '__kImSDK_MesssageAtALL__'], 3, '周六常客'],
  [[group(23), '__kImSDK_MesssageAtALL__'], 2, ''],
])('a text that mentions %j is of type %i', (atUserList, type, atSubjectName) => {
  const names = { atUserOrder: [{ atIndex: 2, nickname: '周六常客' }] }
  const text = { type: TYPES.MSG_TEXT, payload: { text: '来吗' }, atUserList }
  expect(describe({ ...text, cloudCustomData: JSON.stringify(names) })).toEqual({
    text: '汽水: 来吗',
    type,
    atSubjectName,
    sequence: 5,
  })
})

test.each([
  [1303, { title: '报名' }, '汽水: 报名[信息收集]'],
  [1301, { lotteryDesc: '抽一个', nickname: '小夏' }, '小夏: 抽一个[抽奖]'],
  [1302, { channelNickName: '师傅' }, '师傅 于  发起的抽奖已开奖'],
  [1307, { todoAction: 1 }, '汽水 设置了新的待办'],
  [1307, { todoAction: 2, firstNickname: '小夏', curRoundFinishNum: 3 }, '小夏等3人 完成了待办'],
  [1307, { todoAction: 2, firstNickname: '小夏', curRoundFinishNum: 1 }, '小夏 完成了待办'],
  [1305, {}, undefined],
])('a card of kind %i with %j', (bizType, data, text) => {
  const payload = { data: JSON.stringify({ bizType, data }) }
  expect(describe({ type: TYPES.MSG_CUSTOM, payload })?.text).toBe(text)
})

test.each([
  ['a locked room', { lockStatus: 1, notifyStatus: 1 }, 1, 1, false],
  ['a room with notices on', { notifyStatus: 1 }, undefined, 1, true],
  ['a room with notices off', { notifyStatus: 0 }, 0, 1, false],
  ['a mention of the user', { notifyStatus: 0 }, 1, 0, true],
  ['a mention of everybody', { notifyStatus: 0 }, 2, 1, false],
  ['a mention of his group', { notifyStatus: 0 }, 3, 1, true],
  ['a group that he left out', { notifyStatus: 0 }, 3, 0, false],
  ['an unknown room', undefined, 1, 1, false],
] as const)('%s', (_case, room, type, identityNotifyStatus, isAlert) => {
  const summary =
    type === undefined ? undefined : { text: '', type, atSubjectName: '', sequence: 1 }
  expect(shouldAlert(summary, { identityNotifyStatus }, room)).toBe(isAlert)
})

test.each([
  [{ messageCount: 5 }, { hasAtMessage: true, atMessageCount: 2 }, { type: 3, count: 2 }],
  [{ messageCount: 5 }, { messageCount: 1, realUnreadMessage: 9 }, { type: 2, count: 6 }],
  [{ messageCount: 0 }, { realUnreadMessage: 4 }, { type: 1, count: 4 }],
  [{}, {}, { type: 0, count: 0 }],
])('the badge of %j and %j', (one, other, badge) => {
  expect(
    summarize([
      { firstChannelID: 1, ...one },
      { firstChannelID: 2, ...other },
    ]),
  ).toEqual(badge)
})
