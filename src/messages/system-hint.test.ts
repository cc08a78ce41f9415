import { expect, test } from 'vitest'
import { toChatListMessage } from './chat-list-message'
import { getSystemHint } from './system-hint'

const hintOf = (bizType: number, data: object, senderCustomInfo = '') =>
  getSystemHint(
    toChatListMessage({
      type: 'TIMCustomElem',
      payload: { data: JSON.stringify({ bizType, data }) },
      senderCustomInfo,
    }),
  )

const done = { todoAction: 2, nickname: '小夏', seqId: 7, todoId: 3 }

test.each([
  [1302, { nickName: '小夏', msgSeq: 4 }, '小夏 于  发起的抽奖已开奖'],
  [
    1302,
    { nickName: '小夏', lotteryTime: 1, auditTime: new Date(2020, 0, 2, 9, 5).getTime() },
    '小夏 于 2020-01-02 09:05 发起的抽奖已开奖',
  ],
  [1304, { nickname: '小夏', channelNickname: '夏夏' }, '夏夏'],
  [1307, { ...done, firstNickname: '阿叶', curRoundFinishNum: 3 }, '阿叶等3人 完成了'],
  [1307, { ...done, firstNickname: '阿叶', curRoundFinishNum: 1 }, '阿叶 完成了'],
  [1307, done, '小夏 完成了'],
  [1307, { ...done, todoAction: 0 }, '小夏 '],
  [1308, { hintMsg: '昵称规则已更新' }, '昵称规则已更新'],
  [1309, { nickname: '小夏' }, '来了'],
])('a line of kind %i', (bizType, data, text) => {
  expect(hintOf(bizType, data)?.text).toBe(text)
})

test('names from the message itself stand in for missing ones, and other messages are no lines', () => {
  expect(hintOf(1304, { nickname: '小夏' }, '{"channelNickname":"夏夏"}')?.text).toBe('夏夏')
  expect(hintOf(1302, {})?.originMessageSeq).toBeNaN()
  expect(hintOf(1301, { lotteryId: 1 })).toBeUndefined()
  const broken = { type: 'TIMCustomElem', payload: { data: '{' } }
  expect(getSystemHint(toChatListMessage(broken))).toBeUndefined()
  const text = { type: 'TIMTextElem', payload: { data: '{"bizType":1309}' } }
  expect(getSystemHint(toChatListMessage(text))).toBeUndefined()
})
