import { expect, test } from 'vitest'
import { describeStatus, joinStateOf, readLottery, winnersOf } from './lottery'

test.each([
  [3, {}, '参与抽奖'],
  [3, { join: true }, '已参与，祝你中奖'],
  [4, { hit: true }, '来晚啦，活动已结束'],
  [4, { join: 1, hit: 1 }, '哇！中奖啦！'],
  [4, { join: true, hit: false }, '很遗憾，本次未中奖'],
  [1, {}, undefined],
  [undefined, {}, undefined],
])('in status %s a lottery with %o says %s', (status, detail, text) => {
  expect(joinStateOf(readLottery({ status, detail }))?.text).toBe(text)
})

test('a record that makes no sense is as good as an empty one', () => {
  expect(describeStatus(readLottery({ status: 2 }))).toBe('审核未通过')
  expect(describeStatus(readLottery({ status: 9 }))).toBe('')
  const winner = { hashUid: 'a', nickname: { toString: 1 } }
  const prizeList = [null, 'x', { name: '奖', result: [winner, 5] }, { name: {}, result: 'y' }]
  for (const data of [undefined, null, 7, { detail: 'z' }, { detail: { prizeList: {} } }]) {
    expect(winnersOf(readLottery(data))).toEqual([])
  }
  expect(winnersOf(readLottery({ detail: { prizeList } }))).toMatchObject([
    { hashUid: 'a', nickname: '', prizeName: '奖' },
  ])
})
