import fc from 'fast-check'
import { expect, test } from 'vitest'
import { TYPES } from '#common/im/types'
import { type ChatListMessage, hasRow, toChatListMessage } from '../../messages/chat-list-message'
import { newLoads } from './loads'
import {
  emptyRoom,
  isFollowing,
  type Load,
  lastOf,
  listOf,
  type Room,
  reachesEnd,
  reachesStart,
  ScrollStatus,
} from './room'
import { isSeen, MOST_ROWS } from './rows'
import { type RoomEvent, step } from './step'

const isMoving = new Set<number>([ScrollStatus.TO_BOTTOM, ScrollStatus.TO_TARGET])
const LATEST = 20
const PAGE = 15
const SEEN = 12
const WITHOUT_ROW = TYPES.MSG_GRP_SYS_NOTICE

const isStored = ({ sequence }: ChatListMessage) => sequence > 0
const sequencesOf = (messages: readonly ChatListMessage[]) =>
  messages.filter(isStored).map(({ sequence }) => sequence)

const versionOf = ({ payload, isRevoked }: ChatListMessage) =>
  2 * Number(payload?.text) + Number(isRevoked)

const messagesOf = (event: RoomEvent): readonly ChatListMessage[] =>
  event.type === 'live' ? event.messages : []

/** A room on the server. Texts are version numbers. */
class Server {
  messages: ChatListMessage[] = []

  constructor(readonly name: string) {}

  write(from: string, type: string = TYPES.MSG_TEXT): ChatListMessage {
    const sequence = this.messages.length + 1
    const message = toChatListMessage({
      ID: `${this.name}-${sequence}`,
      sequence,
      from,
      time: 1000 + sequence * 20,
      type,
      payload: { text: '0' },
    })
    this.messages.push(message)
    return message
  }

  change(sequence: number, isRevoked: boolean): ChatListMessage | undefined {
    const message = this.messages[sequence - 1]
    if (!message) return undefined
    const text = String(Number(message.payload?.text) + 1)
    const changed = isRevoked ? { ...message, isRevoked } : { ...message, payload: { text } }
    this.messages[sequence - 1] = changed
    return changed
  }

  answer(load: Load): ChatListMessage[] {
    const older = (sequence: number) =>
      this.messages.slice(Math.max(0, sequence - PAGE), Math.max(0, sequence))
    const newer = (sequence: number) => this.messages.slice(sequence - 1, sequence - 1 + PAGE)
    switch (load.kind) {
      case 'latest':
        return this.messages.slice(-LATEST)
      case 'older':
        return older(load.sequence)
      case 'newer':
        return newer(load.sequence)
      case 'jump':
        return [...older(load.sequence - 1), ...newer(load.sequence)]
    }
  }
}

interface Own {
  server: Server
  message: ChatListMessage
}

interface Answer {
  load: Load
  messages: ChatListMessage[]
}

/** A client whose reader, network and neighbours do what the test says. */
class Client {
  room: Room = emptyRoom()
  #servers = [new Server('a'), new Server('b')]
  #open = 0
  /** Events arrive in order, answers when they like. */
  #events: RoomEvent[] = []
  #asked: Load[] = []
  #answers: Answer[] = []
  /** What the user writes stays with him when he goes to the other room. */
  #drafts: Own[] = []
  #stored: Own[] = []
  #refused: Own[] = []
  #lost: ChatListMessage[] = []
  #count = 0
  /** What has arrived: versions by sequence, and the newest sequence. */
  #versions = new Map<number, number>()
  #newest = 0

  constructor() {
    for (const server of this.#servers) for (let i = 0; i < 130; i++) server.write('lin')
    this.enter(0)
  }

  get server(): Server {
    return this.#servers[this.#open] as Server
  }

  dispatch(event: RoomEvent) {
    const before = this.room
    this.room = step(before, event)
    this.#asked.push(...newLoads(before, this.room))
    this.check()
    const { rows, scrollStatus } = this.room
    const isMoved =
      isFollowing(before) || ['enter', 'own'].includes(event.type) || isMoving.has(scrollStatus)
    const isShown = (id?: string) => before.rows.some(({ ID }) => ID === id)
    const seen = isMoved ? [] : [before.reader.first, before.reader.last].filter(isShown)
    expect(rows.map(({ ID }) => ID)).toEqual(expect.arrayContaining(seen))
    this.room = { ...this.room, scrollStatus: ScrollStatus.NONE }
  }

  enter(place: number) {
    this.#open = place % 2
    this.#events = []
    this.#lost = []
    this.#versions.clear()
    this.#newest = 0
    this.dispatch({ type: 'enter' })
    const isSent = ({ successID }: ChatListMessage) => successID !== undefined
    for (const message of this.#here([...this.#refused, ...this.#stored, ...this.#drafts])) {
      const draft = isSent(message)
        ? { ...message, sequence: 0, status: 'unSend' as const }
        : message
      this.dispatch({ type: 'own', message: draft })
    }
    this.dispatch({ type: 'latest', isAsked: true })
  }

  othersWrite(count: number, type?: string) {
    const messages = Array.from({ length: count }, () => this.server.write('xia', type))
    this.#events.push({ type: 'live', messages })
  }

  othersChange(place: number, isRevoked: boolean) {
    const update = this.server.change(this.server.messages.length - place, isRevoked)
    const kind = isRevoked ? 'revoke' : ''
    if (update) this.#events.push({ type: 'change', kind, update })
  }

  hear(count: number) {
    for (let heard = 0; heard < count; heard++) {
      const event = this.#events.shift()
      if (!event) return
      for (const message of messagesOf(event))
        this.#newest = Math.max(this.#newest, message.sequence)
      const changed = event.type === 'change' ? [event.update as ChatListMessage] : []
      for (const message of [...messagesOf(event), ...changed]) {
        this.#versions.set(message.sequence, versionOf(message))
      }
      this.dispatch(event)
    }
  }

  /** Messages get lost with the line, and whoever connects again looks what there is. */
  lose() {
    this.#lost.push(...this.#events.flatMap(messagesOf))
    this.#events = this.#events.filter(({ type }) => type !== 'live')
    this.dispatch({ type: 'latest', isAsked: false })
  }

  draft() {
    this.#count += 1
    const message = { ...new Server('draft').write('me'), ID: `draft-${this.#count}`, sequence: 0 }
    const draft: ChatListMessage = { ...message, status: 'unSend' }
    this.#drafts.push({ server: this.server, message: draft })
    this.dispatch({ type: 'own', message: draft })
  }

  store() {
    const { server, message: draft } = this.#drafts.shift() ?? {}
    if (!server || !draft) return
    const stored = server.write('me')
    this.#stored.push({ server, message: { ...stored, ID: draft.ID, successID: stored.ID } })
  }

  refuse() {
    const { server, message: draft } = this.#drafts.shift() ?? {}
    if (!server || !draft) return
    const message = { ...draft, status: 'fail' as const }
    this.#refused.push({ server, message })
    if (server === this.server) this.dispatch({ type: 'own', message })
  }

  answerOwn() {
    const { server, message } = this.#stored.shift() ?? {}
    if (!message || server !== this.server) return
    this.#newest = Math.max(this.#newest, message.sequence)
    this.dispatch({ type: 'own', message })
  }

  get refused(): string[] {
    return this.#here(this.#refused).map(({ ID }) => ID)
  }

  #here = (own: Own[]) =>
    own.filter(({ server }) => server === this.server).map(({ message }) => message)

  /** The server answers now; when that arrives is another matter. */
  serve(place: number) {
    const [load] = this.#asked.splice(place % Math.max(1, this.#asked.length), 1)
    if (load) this.#answers.push({ load, messages: this.server.answer(load) })
  }

  receive(place: number, manner: 'once' | 'twice' | 'failed') {
    const [answer] = this.#answers.splice(place % Math.max(1, this.#answers.length), 1)
    if (!answer) return
    const { load, messages } = answer
    if (manner === 'failed') return this.dispatch({ type: 'failed', load: load.id })
    this.dispatch({ type: 'page', load: load.id, messages })
    if (manner === 'twice') this.dispatch({ type: 'page', load: load.id, messages })
  }

  /** The reader scrolls, and the view asks for what he comes near to. */
  scroll(part: number) {
    const rows = this.room.rows.filter(isSeen)
    const start = Math.round(Math.max(0, rows.length - SEEN) * part)
    const seen = rows.slice(start, start + SEEN)
    const isAtBottom = start + SEEN >= rows.length
    const place = { first: seen[0]?.ID, last: seen.at(-1)?.ID, isAtBottom }
    this.dispatch({ type: 'reader', place })
    if (start === 0) this.dispatch({ type: 'older' })
    if (isAtBottom) this.dispatch({ type: 'newer' })
  }

  /** Everything under way arrives. */
  settle() {
    while (this.#drafts.length) this.store()
    while (this.#stored.length) this.answerOwn()
    this.hear(Number.POSITIVE_INFINITY)
    while (this.#asked.length + this.#answers.length) {
      this.serve(0)
      this.receive(0, 'once')
    }
    while (this.room.queue.length) this.dispatch({ type: 'flush' })
    this.#lost = []
    this.check()
  }

  check() {
    const { room } = this
    const list = listOf(room)
    const stored = list.filter(isStored)
    const sequences = sequencesOf(list)
    const onTheirWay = [
      ...this.#here(this.#stored),
      ...this.#lost,
      ...this.#events.flatMap(messagesOf),
    ]
    const known = new Set([...sequences, ...onTheirWay.map(({ sequence }) => sequence)])
    const [first = 0, last = 0] = [sequences[0], sequences.at(-1)]
    const between = this.server.messages.slice(first, Math.max(first, last - 1))
    expect({
      isTooLong: room.rows.filter(isSeen).length > 100 || room.rows.length > MOST_ROWS,
      repeated: list.length - new Set(list.map(({ ID }) => ID)).size,
      isInOrder: sequences.every((sequence, place) => sequence > (sequences[place - 1] ?? 0)),
      // Of what has no row some may be left out.
      holes: sequencesOf(between.filter(hasRow)).filter((sequence) => !known.has(sequence)),
      strangers: stored.filter(
        ({ ID, successID = ID, sequence }) => successID !== `${this.server.name}-${sequence}`,
      ),
      outdated: stored.filter((row) => versionOf(row) < (this.#versions.get(row.sequence) ?? 0)),
      isEndTooEarly: !room.isReadying && reachesEnd(room) && lastOf(room) < this.#newest,
    }).toEqual({
      isTooLong: false,
      repeated: 0,
      isInOrder: true,
      holes: [],
      strangers: [],
      outdated: [],
      isEndTooEarly: false,
    })
  }
}

const actions: ((client: Client, value: number) => void)[] = [
  (client, value) => client.othersWrite(1 + (value % 8)),
  (client, value) => client.othersWrite(value % 5 === 0 ? 180 : 2),
  (client, value) => client.othersWrite(value, WITHOUT_ROW),
  (client, value) => client.othersChange(value, value % 2 === 0),
  (client, value) => client.hear(1 + (value % 3)),
  (client) => client.hear(1),
  (client, value) => value % 4 === 0 && client.lose(),
  (client) => client.draft(),
  (client) => client.store(),
  (client, value) => value % 3 === 0 && client.refuse(),
  (client) => client.answerOwn(),
  (client, value) => client.serve(value),
  (client, value) => client.serve(value),
  (client, value) => client.receive(value, 'once'),
  (client, value) => client.receive(value, value % 2 ? 'twice' : 'failed'),
  (client, value) => client.scroll((value % 11) / 10),
  (client, value) => client.scroll(value % 2),
  (client) => client.dispatch({ type: 'flush' }),
  (client) => client.dispatch({ type: 'latest', isAsked: true }),
  (client, value) => client.dispatch({ type: 'jump', sequence: value * 2 }),
  (client, value) => value % 5 === 0 && client.enter(value),
  (client) => client.dispatch({ type: 'headers', rules: { robots: ['lin'] } }),
]

const runs = fc.array(fc.tuple(fc.nat({ max: actions.length - 1 }), fc.nat({ max: 150 })), {
  maxLength: 100,
})

function play(run: [action: number, value: number][]): Client {
  const client = new Client()
  for (const [action, value] of run) actions[action]?.(client, value)
  return client
}

test('whatever comes and goes in whatever order, the list is a whole piece of the newest versions', () => {
  fc.assert(
    fc.property(runs, (run) => {
      const client = play(run)
      client.settle()

      // Down to the newest message …
      for (let count = 0; count < 300 && !reachesEnd(client.room); count++) {
        client.scroll(1)
        client.settle()
      }
      const { messages } = client.server
      expect(sequencesOf(client.room.rows).at(-1)).toBe(messages.length)
      client.scroll(1)
      expect(client.room.unread).toBe(0)

      // … and up to the first one, past every message in between and all that were refused.
      const seen = [...client.room.rows]
      for (let count = 0; count < 300 && !reachesStart(client.room); count++) {
        client.scroll(0)
        client.settle()
        seen.push(...client.room.rows)
      }
      const read = new Set(sequencesOf(seen.filter(hasRow)))
      expect(read.size).toBe(messages.filter(hasRow).length)
      expect(seen.map(({ ID }) => ID)).toEqual(expect.arrayContaining(client.refused))
    }),
    { numRuns: 200 },
  )
}, 60_000)
