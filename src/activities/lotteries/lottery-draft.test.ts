/*
 * Checks when a draft is ready to start, which codes a prize keeps after a choice, and that the
 * announcement to the room carries no codes. Most rows of the table change one point of the valid
 * `draft`.
 */
import { expect, test } from 'vitest'
import { isReady } from '#common/lotteries'
import { newLottery, newPrize, toForm, withChoice } from './lottery-draft'
import { toStart } from './publish-lottery'

const MINUTE = 60_000
/**
 * Taken once and handed to `isReady`, so that the limits hold to the millisecond: exactly 5
 * minutes ahead passes, one millisecond less fails.
 */
const now = Date.now()
const thing = { ...newPrize(), name: '奖', prizeType: '1' }
const coded = { ...newPrize(), name: '奖', autoSend: 1, virtualCodeListStr: 'A\nB' }
const draft = {
  ...newLottery(),
  lotteryDesc: '一\n二',
  lotteryTime: now + 10 * MINUTE,
  prizes: [thing],
}

test.each([
  [newLottery(), false],
  [draft, true],
  [{ ...draft, lotteryDesc: ' ' }, false],
  [{ ...draft, lotteryTime: now + 5 * MINUTE }, true],
  [{ ...draft, lotteryTime: now + 5 * MINUTE - 1 }, false],
  [{ ...draft, lotteryTime: now + 30 * 24 * 60 * MINUTE + 1 }, false],
  [{ ...draft, prizes: [{ ...thing, count: '0100' }] }, true],
  [{ ...draft, prizes: [{ ...thing, count: '1.5' }] }, false],
  [{ ...draft, prizes: [{ ...thing, count: '100000' }] }, false],
  [{ ...draft, prizes: [{ ...thing, count: '' }] }, false],
  [{ ...draft, prizes: [thing, { ...thing, name: '' }] }, false],
  [{ ...draft, prizes: [coded] }, true],
  [{ ...draft, prizes: [{ ...coded, virtualCodeListStr: '\n' }] }, false],
])('lottery %# can start: %s', (lottery, isOpen) => {
  expect(isReady(toForm(lottery), now)).toBe(isOpen)
})

test('codes go with what they were given for', () => {
  expect(withChoice(coded, { prizeType: '1' })).toMatchObject({
    autoSend: 0,
    virtualCodeListStr: '',
  })
  // 101 is the first count above the 100 codes that may be typed.
  const many = withChoice(coded, { count: '101' })
  expect(many).toMatchObject({ way: 2, virtualCodeListStr: '' })
  const sheet = { ...many, virtualCodeExcelRid: 'r', sheetName: 'a.xlsx' }
  // Going back to 100 lifts the need for a sheet but does not undo the way or drop the sheet.
  expect(withChoice(sheet, { count: '100' })).toMatchObject({ way: 2, virtualCodeExcelRid: 'r' })
  // The count is lowered first, because at 101 `withChoice` would set the way back to 2.
  expect(withChoice({ ...sheet, count: '9' }, { way: 1 })).toMatchObject({
    way: 1,
    virtualCodeExcelRid: '',
    sheetName: '',
  })
})

test('the room is told no codes', () => {
  const start = toStart(toForm({ ...draft, prizes: [coded] }), 7)
  expect(start).toMatchObject({ lotteryId: 7, lotteryDesc: '一\r二', status: 1 })
  // JSON writes a line break as a backslash and an n, hence the doubled backslash.
  expect(JSON.stringify(start)).not.toContain('A\\nB')
})
