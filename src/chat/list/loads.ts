import { PAGE_SHOW_MESSAGE_NUM_MAX } from '../message-list'
import {
  firstOf,
  isFollowing,
  type LatestPurpose,
  type Load,
  type LoadOf,
  lastOf,
  listOf,
  loadsOf,
  type Room,
  reachesEnd,
  reachesStart,
} from './room'
import { isSeen, KEPT_AROUND, MOST_ROWS, type Rows } from './rows'

interface LatestOptions extends Partial<LatestPurpose> {
  arrivals?: Rows
  /** An answer that is on its way may miss something. */
  isAnew?: boolean
}

/** Whoever wants to see the newest messages no longer waits for any other page. */
export function askForLatest(
  room: Room,
  { isAsked = false, follows = false, arrivals = [], isAnew = false }: LatestOptions,
): Room {
  const running = room.loads.latest
  const purpose = {
    isAsked: isAsked || running?.isAsked === true,
    follows: follows || running?.follows === true,
  }
  if (running && !isAnew) {
    return { ...room, loads: { ...room.loads, latest: { ...running, ...purpose } } }
  }
  const started = {
    ...room,
    arrivals: running || room.isReadying ? room.arrivals : arrivals,
    loads: isAsked ? {} : room.loads,
  }
  return begin(started, { kind: 'latest', ...purpose })
}

/** On a very high screen the reader sees them all, and no row can go to make room for others. */
const isFull = (rows: Rows) =>
  rows.length >= MOST_ROWS || rows.filter(isSeen).length >= PAGE_SHOW_MESSAGE_NUM_MAX

export function askForOlder(room: Room): Room {
  const { jump, older } = room.loads
  const { rows, reader } = room
  if (jump || older || reachesStart(room) || listOf(room).length === 0) return room
  const last = rows.findIndex(({ ID }) => ID === reader.last)
  if (isFull(rows) && (isFollowing(room) || last + KEPT_AROUND >= rows.length - 1)) return room
  return begin(room, { kind: 'older', sequence: firstOf(room) - 1 })
}

export function askForNewer(room: Room): Room {
  const { jump, newer, latest } = room.loads
  const { rows, reader } = room
  if (jump || newer || latest?.isAsked || reachesEnd(room)) return room
  const first = rows.findIndex(({ ID }) => ID === reader.first)
  if (isFull(rows) && first >= 0 && first <= KEPT_AROUND) return room
  return begin(room, { kind: 'newer', sequence: lastOf(room) + 1, newestBefore: room.newest })
}

export function askForJump(room: Room, sequence: number): Room {
  const interrupted = room.loads.latest ?? room.loads.jump?.interrupted
  return begin({ ...room, loads: {} }, { kind: 'jump', sequence, interrupted })
}

/** The page that a jump led away from is wanted again if the jump leads nowhere. */
export function endJump(room: Room, { interrupted }: LoadOf<'jump'>): Room {
  const { jump: _, ...loads } = room.loads
  const left = { ...room, loads }
  return interrupted ? askForLatest(left, interrupted) : left
}

/** What was asked for since the last step, to be sent. */
export function newLoads(before: Room, room: Room): Load[] {
  return loadsOf(room).filter((load) => {
    const known = before.loads[load.kind]
    return known?.id !== load.id || known.attempt !== load.attempt
  })
}

type NewLoad = { [Kind in Load['kind']]: Omit<LoadOf<Kind>, 'id' | 'attempt'> }[Load['kind']]

function begin(room: Room, load: NewLoad): Room {
  const id = room.lastLoadId + 1
  const loads = { ...room.loads, [load.kind]: { ...load, id, attempt: 0 } }
  return { ...room, lastLoadId: id, loads }
}
