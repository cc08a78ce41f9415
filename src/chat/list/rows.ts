import { type ChatListMessage, hasRow } from '../../messages/chat-list-message'
import { kindOf } from '../../messages/message-kinds'
import { getSystemHint } from '../../messages/system-hint'

/** Oldest first. Messages that the server has not stored stand where they were written. */
export type Rows = readonly ChatListMessage[]

/** 0 where no message has a sequence. */
export const firstSequence = (rows: Rows) => rows.find(({ sequence }) => sequence)?.sequence ?? 0
export const lastSequence = (rows: Rows) => rows.findLast(({ sequence }) => sequence)?.sequence ?? 0

export const hasSequence = (rows: Rows, sequence: number) =>
  rows.some((row) => row.sequence === sequence)

/** The same message as the server tells it now. What only this client knows of it stays. */
export const renew = (row: ChatListMessage, message: ChatListMessage): ChatListMessage => ({
  ...row,
  ...message,
  ID: row.ID,
  isRevoked: row.isRevoked || message.isRevoked,
})

/** Brings messages with ascending sequences in between the rows. */
export function join(rows: Rows, messages: Rows): ChatListMessage[] {
  const waiting = [...messages]
  const joined = rows.flatMap((row) => {
    if (!row.sequence) return [row]
    const end = waiting.findIndex(({ sequence }) => sequence >= row.sequence)
    const before = waiting.splice(0, end < 0 ? waiting.length : end)
    const same = waiting[0]?.sequence === row.sequence ? waiting.shift() : undefined
    return [...before, same ? renew(row, same) : row]
  })
  return [...joined, ...waiting]
}

/** The rows that the reader sees, by the ids of the first and the last one. */
export interface ReaderPlace {
  first?: string | undefined
  last?: string | undefined
}

/** Rows next to those that the reader sees stay as well: he scrolls on. */
export const KEPT_AROUND = 5

/** Other rows have no words and nearly no height. */
export const isSeen = (row: ChatListMessage) =>
  row.isRevoked || (hasRow(row) && Boolean(hasWords(row) || getSystemHint(row)?.text))

function hasWords(row: ChatListMessage): boolean {
  const kind = kindOf(row)
  return kind === 'text' ? Boolean(row.payload?.text) : kind !== undefined
}

/** Whoever writes what nobody can see can't make a list longer than this. */
export const MOST_ROWS = 500

/** How many rows hold so many that can be seen: nobody could scroll past a list of others. */
function reach(rows: Rows, size: number): number {
  let seen = 0
  const end = rows.findIndex((row) => isSeen(row) && ++seen > size)
  return Math.min(end < 0 ? rows.length : end, MOST_ROWS)
}

/** What isn't drawn can't be scrolled past: of a run of it only the ends stay. */
const withoutLongRuns = (rows: ChatListMessage[]) => {
  const isDrawn = (row?: ChatListMessage) => !row || row.isRevoked || hasRow(row)
  return rows.filter((row, at) => [row, rows[at - 1], rows[at + 1]].some(isDrawn))
}

/**
 * Makes room for the newest or the oldest rows by taking from the other end, but never where the
 * reader is.
 */
export function cut(
  list: ChatListMessage[],
  most: number,
  wanted: 'newest' | 'oldest',
  { first, last }: ReaderPlace = {},
): ChatListMessage[] {
  const rows = list.length > most ? withoutLongRuns(list) : list
  if (rows.length <= most) return rows
  const size = reach(wanted === 'newest' ? rows.toReversed() : rows, most)
  const surplus = rows.length - size
  if (surplus <= 0) return rows
  const firstSeen = rows.findIndex(({ ID }) => ID === first)
  const lastSeen = rows.findIndex(({ ID }) => ID === last)
  const start =
    wanted === 'newest'
      ? Math.min(surplus, firstSeen < 0 ? surplus : Math.max(0, firstSeen - KEPT_AROUND))
      : Math.max(0, lastSeen < 0 ? 0 : Math.min(surplus, lastSeen + 1 + KEPT_AROUND - size))
  return rows.slice(start, start + size)
}
