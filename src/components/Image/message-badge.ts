import { formatUnreadCount } from '../../text/counts'

/** What waits in a channel. */
export interface MessageNotify {
  hasAtMessage?: boolean | undefined
  atMessageCount?: number | undefined
  messageCount?: number | undefined
  realUnreadMessage?: number | undefined
}

export const BADGE = { none: 0, dot: 1, count: 2, mention: 3 } as const

/** Mentions come first, then what is announced; other unread messages are a dot. */
export function toBadge(notify: MessageNotify = {}): { kind: number; text: number | string } {
  const { hasAtMessage, atMessageCount = 0, messageCount = 0, realUnreadMessage = 0 } = notify
  if (hasAtMessage) return { kind: BADGE.mention, text: formatUnreadCount(`@${atMessageCount}`) }
  if (messageCount > 0) return { kind: BADGE.count, text: formatUnreadCount(messageCount) }
  return { kind: realUnreadMessage > 0 ? BADGE.dot : BADGE.none, text: '' }
}
