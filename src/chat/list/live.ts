import { sortBy, uniqBy } from 'es-toolkit'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { lotteryOf } from '../../messages/custom-data'
import { PAGE_SHOW_MESSAGE_NUM_MAX } from '../message-list'
import { withHeaders } from './headers'
import { askForLatest } from './loads'
import { firstOf, isFollowing, lastOf, listOf, type Room, reachesEnd } from './room'
import { atNewest, hear, show, toBottom, withList, withNewHeaders, without } from './room-list'
import { hasSequence, join, lastSequence, type Rows } from './rows'
import { applyChange, type Change, isTarget } from './updates'

/** New messages join the rows in portions, so that drawing them never takes long. */
const PORTION = 6

/** Messages of others, as soon as they are written. */
export function receive(room: Room, messages: Rows): Room {
  const list = listOf(room)
  const news = uniqBy(messages, ({ sequence }) => sequence).filter(
    ({ sequence }) => sequence > 0 && !hasSequence(list, sequence),
  )
  if (news.length === 0) return room
  const arrived = sortBy(news, ['sequence']).map((message) => withCards(room, message))
  const arrivals = isWaiting(room)
    ? join(room.arrivals, arrived).slice(-PAGE_SHOW_MESSAGE_NUM_MAX)
    : room.arrivals
  const isTold = (one: Change) =>
    one.kind === 'card' && arrived.some((message) => isTarget(message, one, room.ownIds))
  const noted = { ...room, arrivals, changes: room.changes.filter((one) => !isTold(one)) }
  return isBuffering(room) ? noted : add(noted, arrived)
}

const isWaiting = ({ isReadying, loads }: Room) => isReadying || loads.latest !== undefined

/** The first page shows together with what came before it, unless it keeps the reader waiting. */
const isBuffering = (room: Room) =>
  room.isReadying && !room.loads.latest?.attempt && listOf(room).length === 0

export function add(room: Room, messages: Rows): Room {
  const [first, last] = [firstOf(room), lastOf(room)]
  const late = messages.filter(({ sequence }) => sequence > first && sequence < last)
  const tail = messages.filter(({ sequence }) => sequence > last)
  const cleared = messages.reduce(withoutOlderCard, room)
  const filled = late.length > 0 ? withNewHeaders(cleared, join(listOf(cleared), late)) : cleared
  return tail.length > 0 ? append(filled, tail, last) : filled
}

function append(room: Room, tail: Rows, last: number): Room {
  const follows = isFollowing(room)
  const newest = hear(room, tail.at(-1)?.sequence ?? 0)
  const unread = follows ? 0 : room.unread + tail.length
  const heard = { ...room, newest, unread }
  if (!reachesEnd(room)) return heard

  // What the user sends comes back as an answer, perhaps after the next message of somebody else.
  const isFirst = room.isReadying && lastSequence(listOf(room)) === 0
  const missing = isFirst ? 0 : newest - last - tail.length
  const onTheirWay = room.unsent.filter(({ message }) => message.status === 'unSend').length
  if (missing > onTheirWay) {
    return follows ? askForLatest(heard, { follows, arrivals: tail }) : heard
  }
  const list = listOf(room)
  if (!follows && list.length + tail.length >= PAGE_SHOW_MESSAGE_NUM_MAX) {
    return { ...heard, queue: [] }
  }
  const { messages, rules } = withHeaders(room.headers, tail, { above: list })
  return { ...heard, headers: rules, queue: [...room.queue, ...messages] }
}

/** Shows the next portion of what waits, or the newest messages at once if that would take long. */
export function flush(room: Room): Room {
  const { rows, queue } = room
  if (queue.length === 0) return room
  const count = queue.length > PAGE_SHOW_MESSAGE_NUM_MAX ? queue.length : PORTION
  const shown = queue.slice(0, count)
  const next = show(isFollowing(room) ? atNewest(room) : room, [...rows, ...shown], 'newest')
  const isWhole = next.rows.at(-1) === shown.at(-1)
  return { ...next, queue: isWhole ? queue.slice(count) : [] }
}

/** What the user writes: first as a draft, then as the server has stored it or with the reason. */
export function receiveOwn(room: Room, message: ChatListMessage): Room {
  if (message.status === 'success' && message.sequence > 0) return store(room, message)
  const isKnown = room.unsent.some(({ message: { ID } }) => ID === message.ID)
  return isKnown ? redraft(room, message) : draft(room, message)
}

function draft(room: Room, message: ChatListMessage): Room {
  const cleared = withoutOlderCard(room, message)
  const list = listOf(cleared)
  const { messages, rules } = withHeaders(room.headers, [message], { above: list })
  const isEndKnown = !room.isReadying || lastSequence(list) > 0
  // What others have written below the list was there before it.
  const after = isEndKnown ? Math.max(lastOf(room), room.newest) : Number.POSITIVE_INFINITY
  const unsent = messages.map((message) => ({ message, after }))
  const noted = { ...cleared, headers: rules, unsent: [...cleared.unsent, ...unsent] }
  if (isBuffering(room)) return noted
  return reachesEnd(room)
    ? show(toBottom(noted), [...list, ...messages], 'newest')
    : askForLatest(noted, { isAsked: true })
}

function redraft(room: Room, message: ChatListMessage): Room {
  const renew = (draft: ChatListMessage) =>
    draft.ID === message.ID ? { ...draft, ...message } : draft
  return {
    ...room,
    unsent: room.unsent.map((entry) => ({ ...entry, message: renew(entry.message) })),
    rows: room.rows.map(renew),
    queue: room.queue.map(renew),
  }
}

function store(room: Room, message: ChatListMessage): Room {
  const { ID, successID, sequence } = message
  const list = listOf(room)
  const isSame = (row: ChatListMessage) => row.ID === ID || row.sequence === sequence
  const place = list.findIndex(isSame)
  const told = (change: Change) => change.kind === 'card' && isTarget(message, change, room.ownIds)
  const stored = withCards(room, { ...list[place], ...message })
  const noted: Room = {
    ...room,
    changes: room.changes.filter((change) => !told(change)),
    unsent: room.unsent.filter((entry) => entry.message.ID !== ID),
    ownIds: successID ? { ...room.ownIds, [successID]: ID } : room.ownIds,
    lastOwn: message,
    newest: hear(room, sequence),
    arrivals: isWaiting(room) ? join(room.arrivals, [message]) : room.arrivals,
  }
  if (isBuffering(room)) return { ...noted, newest: room.newest }
  const others = list.filter((row) => !isSame(row))
  const belongs = sequence >= firstOf(room) - 1 && (reachesEnd(room) || sequence < lastOf(room))
  if (!belongs) return place < 0 ? noted : withList(noted, others)
  // What he wrote after it may still be on its way, and stays below.
  const staysInPlace = others.length === list.length - 1 && fitsAt(list, place, sequence)
  const joined = staysInPlace ? list.with(place, stored) : join(others, [stored])
  // What waits shows now, or his own message would have to wait with it.
  const open = { ...noted, queue: [] }
  return joined.indexOf(stored) === place && list.length === joined.length
    ? withList(open, joined)
    : withNewHeaders(open, joined)
}

const fitsAt = (list: Rows, place: number, sequence: number) =>
  list.every((row, at) => !row.sequence || at === place || row.sequence < sequence === at < place)

/** Without the message that follows deciding its header anew, it gets one. */
export function remove(room: Room, id: string, isRecalculated = true): Room {
  const list = listOf(room)
  const place = list.findIndex(({ ID }) => ID === id)
  const unsent = room.unsent.filter(({ message }) => message.ID !== id)
  if (place < 0) return { ...room, unsent }
  const rest = without(room, id)
  // Without its newest message the list still ends where the room does.
  const newest = reachesEnd(room) ? lastSequence(rest) : room.newest
  const left = { ...room, unsent, newest }
  if (isRecalculated) return withNewHeaders(left, rest)
  const next = rest[place]
  return withList(
    left,
    next ? rest.with(place, { ...next, hasUserInfo: true, firstMergeTime: next.time }) : rest,
  )
}

/** The card that the user sees while his lottery is published gives way to the server's. */
function withoutOlderCard(room: Room, message: ChatListMessage): Room {
  const lottery = lotteryOf(message)
  if (!lottery) return room
  const older = listOf(room).find((row) => row.ID !== message.ID && lotteryOf(row) === lottery)
  return older ? remove(room, older.ID) : room
}

/** Cards of links may be known before their message. */
const withCards = (room: Room, message: ChatListMessage) =>
  room.changes
    .filter((change) => change.kind === 'card' && isTarget(message, change, room.ownIds))
    .reduce(applyChange, message)
