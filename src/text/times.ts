import dayjs from 'dayjs'

/**
 * Whole seconds since 1970: of now, of a number in seconds, or of a date. 0 where that is no
 * valid date.
 */
export function getUnixTimestamp(value?: number | string | Date): number {
  const milliseconds = typeof value === 'number' ? value * 1000 : value
  return Math.trunc(new Date(milliseconds || Date.now()).getTime() / 1000) || 0
}

/** A moment in seconds since 1970, as people near it would say it. */
export function formatDay(moment: number): string {
  const time = dayjs.unix(moment)
  const now = dayjs()
  if (time.isSame(now, 'day')) return time.format('今天 HH:mm')
  if (time.isSame(now.subtract(24, 'hour'), 'day')) return time.format('昨天 HH:mm')
  return time.format(time.isSame(now, 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD HH:mm')
}

/** A duration as minutes and seconds. */
export function formatSeconds(duration: unknown): string {
  if (typeof duration !== 'number' && typeof duration !== 'string') return ''
  const seconds = Number(duration)
  if (!Number.isFinite(seconds)) return ''
  return [seconds / 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}
