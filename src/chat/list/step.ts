import type { ChatListMessage } from '../../messages/chat-list-message'
import { change, enrich } from './change'
import type { HeaderRules } from './headers'
import { flush, receive, receiveOwn, remove } from './live'
import { askForJump, askForLatest, askForNewer, askForOlder } from './loads'
import { fail, land } from './pages'
import { emptyRoom, isFollowing, listOf, type Room, reachesEnd, ScrollStatus } from './room'
import { withNewHeaders } from './room-list'
import { lastSequence, type Rows } from './rows'
import type { Change } from './updates'

export type RoomEvent =
  | { type: 'enter' }
  | { type: 'live'; messages: Rows }
  | { type: 'flush' }
  | { type: 'own'; message: ChatListMessage }
  | ({ type: 'change' } & Change)
  | { type: 'remove'; id: string; isRecalculated?: boolean }
  /** The newest messages are wanted: by the user, or only to miss nothing. */
  | { type: 'latest'; isAsked: boolean; since?: number }
  | { type: 'older' }
  | { type: 'newer' }
  | { type: 'jump'; sequence: number }
  | { type: 'page'; load: number; messages: Rows }
  | { type: 'failed'; load: number }
  | { type: 'enriched'; page: Rows; messages: Rows }
  | { type: 'reader'; place: Room['reader'] }
  /** The view has done what `scrollStatus` asked for. */
  | { type: 'scrolled'; status: Room['scrollStatus'] }
  | { type: 'unread'; count: number }
  | { type: 'headers'; rules: Partial<HeaderRules> }

/**
 * The one way in which the list of the open room changes. What it needs from the server stands in
 * its loads.
 */
export function step(before: Room, event: RoomEvent): Room {
  const room = before.toast ? { ...before, toast: undefined } : before
  switch (event.type) {
    case 'enter':
      return emptyRoom(room)
    case 'live':
      return receive(room, event.messages)
    case 'flush':
      return flush(room)
    case 'own':
      return receiveOwn(room, event.message)
    case 'change':
      return change(room, event)
    case 'remove':
      return remove(room, event.id, event.isRecalculated)
    case 'latest': {
      const { isAsked, since } = event
      const follows = isFollowing(room)
      return askForLatest(since === undefined ? room : beginAt(room, since), {
        isAsked,
        follows,
        isAnew: !isAsked,
      })
    }
    case 'older':
      return askForOlder(room)
    case 'newer':
      return askForNewer(room)
    case 'jump':
      return jump(room, event.sequence)
    case 'page':
      return land(room, event.load, event.messages)
    case 'failed':
      return fail(room, event.load)
    case 'enriched':
      return enrich(room, event.page, event.messages)
    case 'reader':
      return read({ ...room, reader: event.place })
    case 'scrolled':
      return { ...room, scrollStatus: event.status }
    case 'unread':
      return { ...room, unread: event.count }
    case 'headers':
      return rule(room, event.rules)
  }
}

/** Headers that stood before that moment are not shown, so that the messages need their own. */
const beginAt = (room: Room, since: number): Room => ({
  ...room,
  since,
  headers: { ...room.headers, memo: new Map() },
})

/** Robots become known after their first messages. */
function rule(before: Room, rules: Partial<HeaderRules>): Room {
  const room = { ...before, headers: { ...before.headers, ...rules } }
  const list = listOf(room)
  const isOfRobot = ({ from }: ChatListMessage) => rules.robots?.includes(from)
  return list.some(isOfRobot) ? withNewHeaders(room, list) : room
}

function jump(room: Room, sequence: number): Room {
  if (!(sequence > 0)) return room
  const row = room.rows.find((row) => row.sequence === sequence)
  if (!row) return askForJump(room, sequence)
  const answered = { ...room, target: sequence }
  return row.isRevoked
    ? { ...answered, toast: '该消息已被撤回' }
    : { ...answered, scrollStatus: ScrollStatus.TO_TARGET }
}

/** Whoever sees the newest message has read them all. */
function read(room: Room): Room {
  const { queue, reader, rows, unread } = room
  if (unread === 0 || !reachesEnd(room) || queue.length > 0) return room
  const newest = lastSequence(rows)
  const lastSeen = rows.findIndex(({ ID }) => ID === reader.last)
  const isSeen =
    reader.isAtBottom || rows.slice(0, lastSeen + 1).some(({ sequence }) => sequence === newest)
  return isSeen ? { ...room, unread: 0 } : room
}
