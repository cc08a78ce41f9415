import type { ChatListMessage } from '../../messages/chat-list-message'
import type { HeaderRules } from './headers'
import { firstSequence, lastSequence, type ReaderPlace, type Rows } from './rows'
import type { Change } from './updates'

/** What a view has to do with its scroll position. */
export const ScrollStatus = {
  NONE: 0,
  TO_BOTTOM: 1,
  TO_BOTTOM_SMOOTHLY: 2,
  KEEP_AFTER_OLDER: 3,
  KEEP_AFTER_NEWER: 4,
  TO_TARGET: 5,
} as const

export type ScrollStatus = (typeof ScrollStatus)[keyof typeof ScrollStatus]

interface LoadState {
  id: number
  /** How often it has failed. */
  attempt: number
}

/** A page that is asked for. A failed load goes on with another attempt. */
export type Load = LoadState &
  (
    | ({ kind: 'latest' } & LatestPurpose)
    | { kind: 'older'; sequence: number }
    | { kind: 'newer'; sequence: number; newestBefore: number }
    | { kind: 'jump'; sequence: number; interrupted: LatestPurpose | undefined }
  )

export interface LatestPurpose {
  /** The user wants to see the newest message. */
  isAsked: boolean
  /** The reader stood at the newest message. */
  follows: boolean
}

export type LoadOf<Kind extends Load['kind']> = Extract<Load, { kind: Kind }>

/** A message of the user that the server has not stored, and the sequence it was written after. */
interface Unsent {
  message: ChatListMessage
  after: number
}

/** The open sub-channel's messages, as far as they are shown or wait to be. */
export interface Room {
  rows: Rows
  /** Came live, and join the rows a few at a time. */
  queue: Rows
  unsent: readonly Unsent[]
  /** Ids of the user's drafts by those that the server gave them. */
  ownIds: Readonly<Record<string, string>>
  lastOwn?: ChatListMessage | undefined

  /** There is no message before this sequence. */
  oldest: number
  /** The newest message known to exist. Infinite as long as nobody has said where the end is. */
  newest: number
  /** Live messages since the latest page was asked for, the newest ones. */
  arrivals: Rows
  loads: { readonly [Kind in Load['kind']]?: LoadOf<Kind> }
  lastLoadId: number
  /** What happened to messages that a page on its way may still tell otherwise. */
  changes: readonly Change[]

  /** Until the first page has come. */
  isReadying: boolean
  /** Messages that came while the reader was elsewhere. */
  unread: number
  reader: ReaderPlace & { isAtBottom: boolean }
  scrollStatus: ScrollStatus
  /** What the last jump that got an answer was to. */
  target: number
  /** Seconds. A voice room shows nothing from before the user entered. */
  since: number
  headers: HeaderRules
  /** What the user is to be told of this step. */
  toast?: string | undefined
}

/** Decisions on headers, and the numbers of loads, outlive a room. */
export function emptyRoom(previous?: Room): Room {
  return {
    rows: [],
    queue: [],
    unsent: [],
    ownIds: {},
    oldest: 1,
    newest: 0,
    arrivals: [],
    loads: {},
    lastLoadId: previous?.lastLoadId ?? 0,
    changes: [],
    isReadying: true,
    unread: 0,
    reader: { isAtBottom: true },
    scrollStatus: ScrollStatus.NONE,
    target: 0,
    since: 0,
    headers: { robots: [], robotMergeTime: 1, memo: previous?.headers.memo ?? new Map() },
  }
}

export const loadsOf = ({ loads }: Room): Load[] => Object.values(loads).filter(Boolean)

export const listOf = ({ rows, queue }: Room): Rows => [...rows, ...queue]

/** Ends of the list. Without stored messages it stands where they will begin. */
export const firstOf = (room: Room) => firstSequence(listOf(room)) || room.newest + 1
export const lastOf = (room: Room) => lastSequence(listOf(room)) || room.oldest - 1

export const reachesStart = (room: Room) =>
  firstOf(room) <= room.oldest && !(room.isReadying && room.rows.length === 0)

export const reachesEnd = (room: Room) => lastOf(room) >= room.newest

/** New messages show at once to a reader who stands at the newest one. */
export const isFollowing = (room: Room) =>
  room.reader.isAtBottom && room.unread === 0 && reachesEnd(room)
