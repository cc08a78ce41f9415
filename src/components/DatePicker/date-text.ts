import dayjs from 'dayjs'

/** What a format may hold, with the highest value of each. */
export const UNITS = { YYYY: 9999, MM: 12, DD: 31, HH: 23, mm: 59, ss: 59 }

/** What an empty field shows. */
export const blankOf = (format: string) =>
  format.replace(/YYYY|MM|DD|HH|mm|ss/g, (unit) => '_'.repeat(unit.length))

export const textOf = (date: Date, format: string) => dayjs(date).format(format)

/** A unit stands at the same place in the text as in its format. */
const numberIn = (text: string, format: string, unit: string) => {
  const start = format.indexOf(unit)
  return start < 0 ? 0 : Number(text.slice(start, start + unit.length))
}

/**
 * The date that the text means: a 30th of February is the first or second of March. A text that is
 * incomplete or goes beyond a unit means none.
 */
export function readDate(text: string, format: string): Date | undefined {
  const numbers = Object.entries(UNITS).map(([unit, max]) => {
    const number = numberIn(text, format, unit)
    return number <= max ? number : Number.NaN
  })
  const [year = 0, month = 0, day, hours, minutes, seconds] = numbers
  const date = new Date(year, month - 1, day, hours, minutes, seconds)
  return Number.isNaN(date.getTime()) ? undefined : date
}

export const TIME_UNITS = [
  { unit: 'HH', label: '时' },
  { unit: 'mm', label: '分' },
  { unit: 'ss', label: '秒' },
] as const

/** What is missing counts as 0. */
export const timeIn = (text: string, format: string) =>
  TIME_UNITS.map(({ unit }) => numberIn(text, format, unit) || 0)

export function withUnit(text: string, format: string, unit: string, value: number): string {
  const start = format.indexOf(unit)
  const digits = String(value).padStart(unit.length, '0')
  return text.slice(0, start) + digits + text.slice(start + unit.length)
}
