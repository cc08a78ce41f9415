import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { blankOf, readDate, textOf, timeIn, withUnit } from './date-text'
import { buildMonthGrid, markOf, weekdaysFrom } from './month-grid'

const FULL = 'YYYY-MM-DD HH:mm:ss'
const DAY = 'YYYY年MM月DD日'

test.each([
  ['2024-02-30 10:00:00', FULL, '2024-03-01 10:00:00'],
  ['2024-02-29 23:59:07', FULL, '2024-02-29 23:59:07'],
  ['2024年12月01日', DAY, '2024-12-01 00:00:00'],
  ['2024-0_-__ __:__:__', FULL, undefined],
  ['2024年1_月01日', DAY, undefined],
  ['2024年13月39日', DAY, undefined],
  [blankOf(DAY), DAY, undefined],
])('"%s" in %s means %s', (text, format, meant) => {
  const date = readDate(text, format)
  expect(date && textOf(date, FULL)).toBe(meant)
})

test('keeps the time of day apart from an unfinished date', () => {
  const text = withUnit(blankOf(FULL), FULL, 'HH', 7)
  expect(text).toBe('____-__-__ 07:__:__')
  expect(timeIn(text, FULL)).toEqual([7, 0, 0])
})

test.each([
  // A Monday begins a month of 28 days.
  ['2021-02-10', 0, 28, '2021-02-01', '一二三四五六日'],
  ['2024-01-31', 0, 42, '2024-01-01', '一二三四五六日'],
  ['2024-09-01', 0, 42, '2024-08-26', '一二三四五六日'],
  ['2024-09-01', -1, 42, '2024-09-01', '日一二三四五六'],
])(
  'the grid of %s, moved by %i days, has %i days from %s on',
  (view, offset, count, first, header) => {
    const grid = buildMonthGrid(new Date(`${view}T00:00`), offset)
    expect(grid).toHaveLength(count)
    expect(grid[0]?.day.format('YYYY-MM-DD')).toBe(first)
    expect(weekdaysFrom(offset).join('')).toBe(header)
    expect(grid.filter(({ isOffset }) => !isOffset)).toHaveLength(dayjs(view).daysInMonth())
  },
)

test('marks what an end of a range would take in or leave out', () => {
  const day = (date: number) => dayjs(new Date(2024, 4, date))
  const range = {
    value: day(10).toDate(),
    startDate: day(10).valueOf(),
    endDate: day(14).valueOf(),
  }
  const marks = (more: object) =>
    [7, 8, 10, 12, 14, 16, 17].map((date) => markOf(day(date), { ...range, ...more }))
  expect(marks({})).toEqual(['', '', 'selected', '', '', '', ''])
  expect(marks({ selectsStart: true, hovered: day(8) })).toEqual([
    '',
    'selecting',
    'selected',
    'selected',
    'selected',
    '',
    '',
  ])
  expect(marks({ selectsStart: true, hovered: day(12) })).toEqual([
    '',
    '',
    'in-range',
    'selected',
    'selected',
    '',
    '',
  ])
  expect(marks({ selectsEnd: true, hovered: day(16) })).toEqual([
    '',
    '',
    'selected',
    'selected',
    'selected',
    'selecting',
    '',
  ])
})
