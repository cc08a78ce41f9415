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
