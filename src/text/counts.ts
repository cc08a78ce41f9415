import { formatReductionValue } from './numbers'

/** A text with "@" counts messages that mention the user. */
export function formatUnreadCount(count: number | string): number | string {
  if (typeof count === 'number') return count > 99 ? '99+' : count
  return count.includes('@') && Number(count.replace('@', '')) > 99 ? '@99+' : count
}

export function formatOnline(count: unknown): number | string {
  if (typeof count !== 'number' && typeof count !== 'string') return ''
  const online = Number(count)
  if (!online) return count
  if (online < 0) return 0
  if (online < 10_000) return Math.round(online)
  if (online < 100_000_000) return `${toOneDecimal(online / 10_000)}万`
  return `${toOneDecimal(online / 100_000_000)}亿`
}

const toOneDecimal = (value: number) => Math.round(value * 10) / 10

/** Large numbers in ten thousands and hundreds of millions; the empty text for what is none. */
export function formatUnit(
  value: number | string,
  { decimal = 1, ratio = 1, rounding = false } = {},
): string {
  const number = Number(value)
  if (value === '' || Number.isNaN(number)) return ''
  const reduce = (part: number, by: number) =>
    formatReductionValue(part, { decimal, ratio: by, rounding })
  const plain = reduce(number, ratio)
  const tenThousands = reduce(plain, 10_000)
  if (tenThousands < 1) return String(plain)
  const hundredMillions = reduce(tenThousands, 10_000)
  return hundredMillions < 1 ? `${tenThousands}万` : `${hundredMillions}亿`
}
