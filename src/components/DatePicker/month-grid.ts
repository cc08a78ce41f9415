import dayjs, { type Dayjs } from 'dayjs'
import zhCn from 'dayjs/locale/zh-cn'

export const MONTHS = zhCn.months ?? []

const FIRST_WEEKDAY = zhCn.weekStart ?? 0
const DAYS = 7

/** 一 to 日, moved by `weekOffset` days as the columns below them are. */
export const weekdaysFrom = (weekOffset: number) =>
  Array.from({ length: DAYS }, (_, column) => {
    const weekday = (FIRST_WEEKDAY + weekOffset + column + DAYS) % DAYS
    return zhCn.weekdaysShort?.[weekday]?.slice(1) ?? ''
  })

interface GridDay {
  day: Dayjs
  isOffset: boolean
}

/** The month's days in whole weeks, four or six of them, so that the calendar keeps its height. */
export function buildMonthGrid(view: Date, weekOffset = 0): GridDay[] {
  const first = dayjs(view).startOf('month')
  const before = (first.day() - FIRST_WEEKDAY - weekOffset + 2 * DAYS) % DAYS
  const cells = Math.ceil((before + first.daysInMonth()) / (2 * DAYS)) * 2 * DAYS
  return Array.from({ length: cells }, (_, index) => {
    const day = first.add(index - before, 'day')
    return { day, isOffset: !day.isSame(first, 'month') }
  })
}

interface DayMarks {
  value: Date
  selectsStart?: boolean | undefined
  selectsEnd?: boolean | undefined
  startDate?: Date | number | string | undefined
  endDate?: Date | number | string | undefined
  hovered?: Dayjs | undefined
}

/** How a day stands to what is picked: while one end of a range is, also to the day under the pointer. */
export function markOf(day: Dayjs, marks: DayMarks): 'selecting' | 'in-range' | 'selected' | '' {
  const { value, selectsStart, selectsEnd, startDate, endDate, hovered } = marks
  if ((selectsStart || selectsEnd) && startDate !== undefined && endDate !== undefined) {
    const [start, end] = [dayjs(startDate).startOf('day'), dayjs(endDate).startOf('day')]
    const isFrom = (from: Dayjs, to: Dayjs) => !day.isBefore(from) && !day.isAfter(to)
    if (hovered && selectsStart) {
      if (!day.isBefore(hovered) && day.isBefore(start)) return 'selecting'
      if (day.isBefore(hovered) && !day.isBefore(start) && day.isBefore(end)) return 'in-range'
    } else if (hovered) {
      if (day.isAfter(end) && !day.isAfter(hovered)) return 'selecting'
      if (day.isAfter(hovered) && isFrom(start, end) && hovered.isBefore(end)) return 'in-range'
    }
    if (isFrom(start, end)) return 'selected'
  }
  return day.isSame(value, 'day') ? 'selected' : ''
}
