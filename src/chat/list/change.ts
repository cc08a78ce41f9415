import type { ChatListMessage } from '../../messages/chat-list-message'
import { withHeaders, withNote } from './headers'
import { listOf, loadsOf, type Room } from './room'
import { withList } from './room-list'
import type { Rows } from './rows'
import { applyChange, type Change, isTarget, mergeReactions } from './updates'

const KEPT_CHANGES = 500

/** Cards of links may be known before their message. */
const isForLater = ({ kind }: Change) => kind === 'card'

/** Changes one message wherever it is now, and also if it is only coming. */
export function change(room: Room, one: Change): Room {
  const isMeant = (message: ChatListMessage) => isTarget(message, one, room.ownIds)
  const renew = (message: ChatListMessage) =>
    isMeant(message) ? applyChange(message, one) : message
  const list = listOf(room)
  const place = list.findIndex(isMeant)
  const isOnItsWay = loadsOf(room).length > 0 || (place < 0 && one.kind === 'card')
  const kept = isOnItsWay ? [...room.changes, one] : room.changes.filter(isForLater)
  const noted: Room = {
    ...room,
    changes: kept.slice(-KEPT_CHANGES),
    arrivals: room.arrivals.map(renew),
    unsent: room.unsent.map((entry) => ({ ...entry, message: renew(entry.message) })),
  }
  const message = list[place]
  const changed = message && renew(message)
  if (!changed || changed === message) return noted
  return decideAround(noted, list.with(place, changed), place, one)
}

/** Some changes decide the header anew, and that of the message below. */
function decideAround(room: Room, list: ChatListMessage[], place: number, { kind }: Change): Room {
  if (kind !== 'card' && kind !== 'foldEnable' && kind !== 'revoke') return withList(room, list)
  const message = list[place]
  const isDecided = kind === 'foldEnable' && message
  const start = isDecided ? place + 1 : place
  const { messages, rules } = withHeaders(
    isDecided ? withNote(room.headers, message) : room.headers,
    list.slice(start, place + 2),
    { above: list.slice(Math.max(0, start - 1), start), isForced: true },
  )
  return withList({ ...room, headers: rules }, list.toSpliced(start, messages.length, ...messages))
}

/** Adds what the server says of a page's messages where nothing newer is known. */
export function enrich(room: Room, page: Rows, enriched: Rows): Room {
  const renew = (row: ChatListMessage) => {
    const place = page.findIndex(({ sequence }) => sequence === row.sequence)
    const [before, after] = [page[place], enriched[place]]
    if (!before || !after || before === after) return row
    const payload = row.payload === before.payload ? after.payload : row.payload
    const emojiList = row.emojiList
      ? mergeReactions(after.emojiList, row.emojiList)
      : after.emojiList
    return { ...row, payload, emojiList }
  }
  return { ...room, rows: room.rows.map(renew), queue: room.queue.map(renew) }
}
