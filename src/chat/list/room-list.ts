import type { ChatListMessage } from '../../messages/chat-list-message'
import { PAGE_SHOW_MESSAGE_NUM_MAX } from '../message-list'
import { withHeaders } from './headers'
import { isFollowing, lastOf, listOf, type Room, reachesEnd, ScrollStatus } from './room'
import { cut, firstSequence, type Rows } from './rows'

/** Shows the whole list, or as much of it as fits around the reader. */
export function show(room: Room, list: ChatListMessage[], wanted: 'newest' | 'oldest'): Room {
  return { ...room, rows: cut(list, PAGE_SHOW_MESSAGE_NUM_MAX, wanted, room.reader), queue: [] }
}

/** Puts a changed list in place; what waited goes on waiting. */
export function withList(room: Room, list: Rows): Room {
  const waiting = new Set(room.queue.map(({ ID }) => ID))
  const start = list.findIndex(({ ID }) => waiting.has(ID))
  const end = start < 0 ? list.length : start
  const whole = { ...room, rows: list, queue: [] }
  const shown = show(isFollowing(whole) ? atNewest(whole) : whole, list.slice(0, end), 'newest')
  const isWhole = shown.rows.at(-1) === list[end - 1]
  return { ...shown, queue: isWhole ? list.slice(end) : [] }
}

export function withNewHeaders(room: Room, list: Rows): Room {
  const { messages, rules } = withHeaders(room.headers, list, { isForced: true })
  return withList({ ...room, headers: rules }, messages)
}

/** A view that stands at the newest message stays there by itself: any other row may go. */
export const atNewest = (room: Room): Room => ({
  ...room,
  unread: 0,
  reader: { isAtBottom: true },
})

export const toBottom = (room: Room): Room => ({
  ...atNewest(room),
  scrollStatus: ScrollStatus.TO_BOTTOM,
})

/** Puts unsent messages that were cut off back where they belong, if that is in the list now. */
export function withUnsent(room: Room, list: ChatListMessage[]): ChatListMessage[] {
  const present = new Set(list.map(({ ID }) => ID))
  const first = firstSequence(list)
  const isToEnd = reachesEnd({ ...room, rows: list, queue: [] })
  const result = [...list]
  for (const { message, after } of room.unsent) {
    if (present.has(message.ID)) continue
    const next = result.findIndex(({ sequence }) => sequence > after)
    if (next < 0 && isToEnd) result.push(message)
    if (next >= 0 && after >= first) result.splice(next, 0, message)
  }
  return result
}

/** A known end moves with every message that is heard of. */
export function hear(room: Room, sequence: number): number {
  const { newest, lastOwn } = room
  const known = Number.isFinite(newest) ? newest : Math.max(lastOf(room), lastOwn?.sequence ?? 0)
  return Math.max(known, sequence)
}

export const without = (room: Room, id: string) => listOf(room).filter(({ ID }) => ID !== id)
