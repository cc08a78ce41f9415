import type { Announcement, Draft, SignOfLife } from '#common/im/protocol'
import type { Addresses } from '../hosts'
import type { State } from '../state'
import { Journal } from './journal'
import { pathOf } from './paths'

export interface StoredMessage extends Omit<Draft, 'topicId'> {
  subChannelId: number
  /** Place in its sub-channel, from 1. */
  sequence: number
  uid: number
  time: number
  isRevoked?: boolean
}

type MessageChanges = Partial<Pick<StoredMessage, 'cloudCustomData' | 'elements' | 'isRevoked'>>

/** One user, the members of a first-level channel, or everybody. */
export type Audience = { uid: number } | { firstChannelId: number } | 'all'

type Happening =
  | { message: StoredMessage }
  | { changed: Pick<StoredMessage, 'subChannelId' | 'sequence'>; changes: MessageChanges }
  | { announcement: Announcement; subChannelId?: number }

/** The client that caused it, by the id of its sign-in, has the answer and is not told. */
export type ChatEntry = Happening & { time: number; to: Audience; causedBy?: string | undefined }

const NOBODY = 0

/** The messages of all sub-channels and what else their members hear, kept over restarts. */
export class Chat {
  /** What the engines of connected users last said of them. */
  readonly presence = new Map<number, SignOfLife>()
  /** Where they are, also while the engine's line is down: the page's own may be back before it. */
  readonly openTopics = new Map<number, string>()
  #journal: Journal<ChatEntry>
  #messages = new Map<number, StoredMessage[]>()
  #positions = new WeakMap<StoredMessage, number>()
  #drafts = new Map<string, StoredMessage>()
  #listeners: ((entry: ChatEntry) => void)[] = []

  constructor(
    file: string,
    addresses: Addresses,
    private state: State,
  ) {
    this.#journal = new Journal(file, addresses)
  }

  /** Begins with these entries where nothing has happened yet. */
  open(firstEntries: () => readonly ChatEntry[]): void {
    this.#journal.open(firstEntries)
    this.#readAll()
  }

  /** Before it is opened. */
  setAside(): void {
    this.#journal.setAside()
  }

  restart(firstEntries: readonly ChatEntry[]): void {
    this.#journal.restart(firstEntries)
    this.#readAll()
  }

  close(): void {
    this.#journal.close()
  }

  /** Hears every entry once it is stored. */
  listen(listener: (entry: ChatEntry) => void): void {
    this.#listeners.push(listener)
  }

  hearLife(uid: number, life: SignOfLife): void {
    this.presence.set(uid, life)
    this.openTopics.set(uid, life.openTopicId)
  }

  /** How much has happened so far. */
  get position(): number {
    return this.#journal.entries.length
  }

  /** What happened after this position, each with the position that it led to. */
  entriesSince(position: number): { entry: ChatEntry; position: number }[] {
    return this.#journal.entries
      .slice(position)
      .flatMap((entry, index) => (entry ? [{ entry, position: position + index + 1 }] : []))
  }

  /** Oldest first. */
  messagesOf(subChannelId: number): readonly StoredMessage[] {
    return this.#messages.get(subChannelId) ?? []
  }

  find(subChannelId: number, sequence: number): StoredMessage | undefined {
    const messages = this.messagesOf(subChannelId)
    const message = messages[indexOfSequence(messages, sequence)]
    return message?.sequence === sequence ? message : undefined
  }

  /** The message that an earlier arrival of this draft has become. */
  findDraft(uid: number, random: number): StoredMessage | undefined {
    return this.#drafts.get(`${uid} ${random}`)
  }

  /** How much had happened with this message. */
  positionOf(message: StoredMessage): number {
    return this.#positions.get(message) ?? 0
  }

  /** Its sender gets the message as the answer. One that he didn't send himself he hears of too. */
  post(
    uid: number,
    subChannelId: number,
    draft: Omit<Draft, 'topicId'>,
    { time = Date.now(), isSent = true } = {},
  ): StoredMessage {
    const sequence = (this.messagesOf(subChannelId).at(-1)?.sequence ?? 0) + 1
    const message = { ...draft, subChannelId, sequence, uid, time }
    const to = this.#membersOf(subChannelId)
    const causedBy = isSent ? this.#clientOf(uid, to) : undefined
    this.#add({ time: Date.now(), to, causedBy, message })
    return message
  }

  /** A client that asks for it itself gets the changed message as the answer. */
  change(message: StoredMessage, changes: MessageChanges, askedBy?: number): void {
    const { subChannelId, sequence } = message
    const changed = { subChannelId, sequence }
    const to = this.#membersOf(subChannelId)
    const causedBy = askedBy ? this.#clientOf(askedBy, to) : undefined
    this.#add({ time: Date.now(), to, causedBy, changed, changes })
  }

  /** Changes a message that its readers are told of in another way. */
  amend({ subChannelId, sequence }: StoredMessage, changes: MessageChanges): void {
    this.#add({
      time: Date.now(),
      to: { uid: NOBODY },
      changed: { subChannelId, sequence },
      changes,
    })
  }

  notify(to: Audience, bizType: number, data: unknown): void {
    this.announce(to, { type: 'notice', bizType, data })
  }

  /** For those who may view the sub-channel. */
  notifyRoom(subChannelId: number, bizType: number, data: unknown): void {
    const announcement = { type: 'notice', bizType, data } as const
    this.#add({ time: Date.now(), to: this.#membersOf(subChannelId), announcement, subChannelId })
  }

  /** Tells clients of a change that isn't one of messages. */
  announce(to: Audience, announcement: Announcement): void {
    this.#add({ time: Date.now(), to, announcement })
  }

  #clientOf(uid: number, to: Audience): string | undefined {
    return this.state.chatSignIns[pathOf(this.state, to)][uid]?.id
  }

  #membersOf(subChannelId: number): Audience {
    return { firstChannelId: this.state.subChannels[subChannelId]?.firstChannelId ?? 0 }
  }

  #add(entry: ChatEntry): void {
    this.#journal.append(entry)
    this.#read(entry, this.position)
    for (const tell of this.#listeners) tell(entry)
  }

  #readAll(): void {
    this.#messages.clear()
    this.#drafts.clear()
    this.#journal.entries.forEach((entry, index) => {
      if (entry) this.#read(entry, index + 1)
    })
  }

  #read(entry: ChatEntry, position: number): void {
    if ('message' in entry) {
      const { message } = entry
      const messages = this.#messages.get(message.subChannelId) ?? []
      messages.push(message)
      this.#messages.set(message.subChannelId, messages)
      this.#drafts.set(`${message.uid} ${message.random}`, message)
      this.#positions.set(message, position)
    } else if ('changed' in entry) {
      const { subChannelId, sequence } = entry.changed
      Object.assign(this.find(subChannelId, sequence) ?? {}, entry.changes)
    }
  }
}

/**
 * Where the messages from this sequence on begin. Sequences have gaps only where the journal was
 * damaged.
 */
export function indexOfSequence(messages: readonly StoredMessage[], sequence: number): number {
  let index = Math.min(Math.max(sequence - 1, 0), messages.length)
  while (index > 0 && (messages[index - 1]?.sequence ?? 0) >= sequence) index -= 1
  return index
}
