import { sortBy, uniqBy } from 'es-toolkit'
import { type ChatListMessage, hasRow } from '../../messages/chat-list-message'
import { withHeaders } from './headers'
import { add } from './live'
import { askForLatest, endJump } from './loads'
import {
  firstOf,
  isFollowing,
  type Load,
  type LoadOf,
  lastOf,
  listOf,
  loadsOf,
  type Room,
  reachesEnd,
  ScrollStatus,
} from './room'
import { show, toBottom, withList, withUnsent } from './room-list'
import { firstSequence, join, lastSequence, type Rows } from './rows'
import { applyChange, isTarget } from './updates'

const NO_ANSWER = '网络异常，请稍后再试'

const findLoad = (room: Room, id: number): Load | undefined =>
  loadsOf(room).find((load) => load.id === id)

/** Applies the answer to a load. One that is no longer waited for changes nothing. */
export function land(room: Room, id: number, messages: Rows): Room {
  const load = findLoad(room, id)
  if (!load) return room
  if (load.kind === 'jump') return landJump(room, load, messages)
  const loads = { ...room.loads, [load.kind]: undefined }
  const waiting = { ...room, loads }
  switch (load.kind) {
    case 'latest':
      return landLatest(waiting, load, messages)
    case 'older':
      return landOlder(waiting, load, messages)
    case 'newer':
      return landNewer(waiting, load, messages)
  }
}

/** Nothing is lost with a failed load: it goes on, and what came live meanwhile shows. */
export function fail(room: Room, id: number): Room {
  const load = findLoad(room, id)
  if (!load) return room
  if (load.kind === 'jump') return { ...endJump(room, load), toast: NO_ANSWER }
  const isFirst = load.kind === 'latest' && load.attempt === 0
  const isEntry = isFirst && room.isReadying
  const again = { ...load, attempt: load.attempt + 1, ...(isEntry && { isAsked: false }) }
  const next = { ...room, loads: { ...room.loads, [load.kind]: again } }
  if (isEntry) return add(next, room.arrivals)
  // Whoever asked for it may wait to see what he has written.
  return isFirst && load.isAsked ? { ...next, toast: NO_ANSWER } : next
}

function landLatest(room: Room, load: LoadOf<'latest'>, messages: Rows): Room {
  const page = toPage(room, messages)
  const { fresh, rest } = withArrivals(room, page)
  const heard = Number.isFinite(room.newest) ? room.newest : 0
  const newest = Math.max(
    heard,
    lastSequence(rest) || lastSequence(fresh) || lastSequence(messages),
  )
  const { messages: headed, rules } = withHeaders(room.headers, fresh)
  const next: Room = {
    ...room,
    headers: rules,
    arrivals: [],
    lastOwn: undefined,
    isReadying: false,
    newest,
    unread: room.unread + (heard > 0 ? newest - heard : 0),
  }
  const isWanted =
    load.isAsked ||
    isFollowing(room) ||
    (load.follows && room.reader.isAtBottom && room.unread === 0)
  const list = listOf(room)
  if (!isWanted && !joins(list, fresh)) {
    const start = firstSequence(fresh)
    return withList(next, start ? list.filter(({ sequence }) => sequence < start) : list)
  }
  const shown = joins(list, fresh)
    ? show(isWanted ? toBottom(next) : next, withUnsent(next, join(list, headed)), 'newest')
    : replace({ ...next, oldest: oldestAfter(room, page, messages, newest) }, headed)
  return isWanted && rest.length > 0
    ? askForLatest(shown, { follows: true, arrivals: rest })
    : shown
}

/** What the user has not sent yet stays below the new messages. */
function replace(room: Room, messages: ChatListMessage[]): Room {
  const unsent = room.unsent.map(({ message }) => ({ message, after: room.newest }))
  const list = [...messages, ...unsent.map(({ message }) => message)]
  return show(toBottom({ ...room, unsent }), list, 'newest')
}

/** The latest page with what has come since it was asked for, as far as nothing is missing. */
function withArrivals({ arrivals, lastOwn, unsent }: Room, page: ChatListMessage[]) {
  const last = lastSequence(page)
  const known = lastOwn ? join(arrivals, [lastOwn]) : arrivals
  const arrived = known.filter(({ sequence }) => sequence > last)
  const hole = arrived.findIndex(({ sequence }, place) => {
    const missing = sequence - last - 1 - place
    return page.length > 0 && missing > unsent.length
  })
  const end = hole < 0 ? arrived.length : hole
  return { fresh: [...page, ...arrived.slice(0, end)], rest: arrived.slice(end) }
}

/** Whether fresh messages go on where the list is, without a gap between them. */
function joins(list: Rows, fresh: Rows): boolean {
  const start = firstSequence(fresh)
  if (start === 0) return false
  const below = list.findLast(({ sequence }) => sequence > 0 && sequence < start)
  const next = list.find(({ sequence }) => sequence >= start)
  // Of a run of messages without a row only the ends may be there.
  const isInRun = below && next && !hasRow(below) && !hasRow(next)
  if (below) return isInRun || below.sequence === start - 1
  const first = firstSequence(list)
  return first > 0 && first <= lastSequence(fresh) + 1
}

function landOlder(room: Room, { sequence }: LoadOf<'older'>, messages: Rows): Room {
  if (sequence < firstOf(room) - 1) return room
  const page = toPage(room, messages)
  const oldest = oldestAfter(room, page, messages, sequence)
  // The row below learns what stands above it.
  const below = room.rows.filter(({ sequence }) => sequence === lastSequence(page) + 1)
  const { messages: headed, rules } = withHeaders(room.headers, [...page, ...below])
  const next = { ...room, headers: rules, oldest }
  const joined = withUnsent(next, join(room.rows, headed))
  const shown = show(next, joined, isFollowing(room) ? 'newest' : 'oldest')
  // What waits stands after the newest row, or nowhere.
  const queue = shown.rows.at(-1) === joined.at(-1) ? room.queue : []
  return { ...shown, queue, scrollStatus: ScrollStatus.KEEP_AFTER_OLDER }
}

function landNewer(room: Room, load: LoadOf<'newer'>, messages: Rows): Room {
  const page = toPage(room, messages)
  const last = lastSequence(page)
  if (last === 0) {
    const isEnd = room.newest === load.newestBefore
    const next = isEnd ? { ...room, newest: lastOf(room) } : room
    return isEnd ? show(next, withUnsent(next, [...listOf(next)]), 'newest') : next
  }
  if (load.sequence > lastOf(room) + 1 || last <= lastOf(room)) return room
  const { messages: headed, rules } = withHeaders(room.headers, page)
  const rows = join(listOf(room), headed)
  const next = { ...room, headers: rules, newest: newestAfter(room, last), rows, queue: [] }
  return {
    ...show(next, withUnsent(next, rows), 'newest'),
    scrollStatus: ScrollStatus.KEEP_AFTER_NEWER,
  }
}

function landJump(room: Room, load: LoadOf<'jump'>, messages: Rows): Room {
  const page = toPage(room, messages)
  const target = page.find(({ sequence }) => sequence === load.sequence)
  const left = { ...endJump(room, load), target: load.sequence }
  if (!target) return left
  if (target.isRevoked) return { ...left, toast: '该消息已被撤回' }
  const { messages: headed, rules } = withHeaders(room.headers, page)
  const next: Room = {
    ...room,
    loads: {},
    arrivals: [],
    rows: headed,
    queue: [],
    headers: rules,
    isReadying: false,
    oldest: firstSequence(page) === load.sequence ? load.sequence : room.oldest,
    // The page that the jump came before would have told what was missed.
    newest: load.interrupted ? Number.POSITIVE_INFINITY : newestAfter(room, lastSequence(page)),
    reader: { isAtBottom: false },
    scrollStatus: ScrollStatus.TO_TARGET,
    target: load.sequence,
  }
  return {
    ...show(next, withUnsent(next, headed), 'oldest'),
    unread: reachesEnd(next) ? 0 : room.unread,
  }
}

/** A page that goes further than anybody told leaves open where the end is. */
const newestAfter = (room: Room, last: number) =>
  last > room.newest ? Number.POSITIVE_INFINITY : room.newest

/** Where the history begins, if this page tells: it is empty or holds what is not to be shown. */
function oldestAfter(room: Room, page: Rows, messages: Rows, end: number): number {
  if (messages.length === 0) return end + 1
  const isWhole = page.length === messages.length
  return isWhole ? room.oldest : firstSequence(page) || end + 1
}

/** The messages that belong into the list, in order and in their newest version. */
function toPage(room: Room, messages: Rows): ChatListMessage[] {
  const shown = messages.filter(({ sequence, time }) => sequence > 0 && time >= room.since)
  return sortBy(
    uniqBy(shown, ({ sequence }) => sequence),
    ['sequence'],
  ).map((message) => {
    const ID = room.ownIds[message.ID]
    const known = ID ? { ...message, ID, successID: message.ID } : message
    return room.changes
      .filter((change) => isTarget(known, change, room.ownIds))
      .reduce(applyChange, known)
  })
}
