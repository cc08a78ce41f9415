import { sortBy } from 'es-toolkit'
import { ZVIMElemType } from '#common/engines/im-records'
import {
  addFirstChannel,
  addSubChannel,
  addSubChannelGroup,
  type NewSubChannel,
} from '../channel-layout'
import type { ChatEntry, StoredMessage } from '../im/chat'
import { newAccount } from '../new-account'
import type {
  Credentials,
  FirstChannel,
  Group,
  Introduction,
  Member,
  State,
  SubChannel,
} from '../state'

export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

export type Message = Partial<StoredMessage> & Pick<StoredMessage, 'uid' | 'time' | 'elements'>

type SequenceOf = (message: Message) => number

/**
 * Where a new data folder begins. Seeds add to it one after another, in any order of time: messages
 * get their places at the end.
 */
export class Community {
  readonly now = Date.now()
  readonly state: State = {
    accounts: {},
    credentials: {},
    sessions: {},
    mutes: {},
    shortTokens: {},
    firstChannels: {},
    groups: {},
    subChannels: {},
    members: {},
    robots: {},
    identityGroups: {},
    introductions: {},
    topics: [],
    listedLiveRooms: [],
    lastFirstChannelId: 0,
    lastSubChannelId: 0,
    clientConfig: {},
    noticeSwitches: {},
    quietChannels: {},
    toldSwitches: {},
    readMarks: {},
    pins: {},
    toDos: {},
    collectedStickers: {},
    channelStickers: {},
    reports: [],
    reactions: {},
    lotteries: {},
    chatSignIns: { native: {}, web: {} },
  }
  #messages = new Map<number, Message[]>()
  #unread: [uid: number, subChannelId: number, count: number][] = []
  #placed: ((sequenceOf: SequenceOf) => void)[] = []

  constructor(
    /** As the state keeps it. */
    private demoPassword?: string,
  ) {}

  /** With credentials the account signs in with the demo password. */
  addPerson(uid: number, nickname: string, credentials?: Credentials): void {
    this.state.accounts[uid] = newAccount(uid, nickname)
    if (!credentials) return
    this.state.credentials[uid] = { ...credentials, password: this.demoPassword }
  }

  /** Its owner is the first member, and the introduction shows it on discovery. */
  addChannel(
    channel: Parameters<typeof addFirstChannel>[1] & { introduction?: Introduction },
    groups: Record<string, NewSubChannel[]> = {},
  ): FirstChannel {
    const { introduction, ...record } = channel
    const added = addFirstChannel(this.state, record)
    if (introduction) this.state.introductions[added.id] = introduction
    this.state.members[added.id] = {}
    this.join(added.id, added.ownerUid, { joinedAt: this.now - 90 * DAY })
    for (const [name, subChannels] of Object.entries(groups)) {
      this.addSubChannels(added.id, name, subChannels)
    }
    return added
  }

  /** Into the group of this name, which is made where it is missing. */
  addSubChannels = (
    firstChannelId: number,
    groupName: string,
    rows: NewSubChannel[],
  ): SubChannel[] => {
    const group = this.#findGroup(firstChannelId, groupName)
    return rows.map((row) => addSubChannel(this.state, group, row))
  }

  /** A room of another channel stands in this one as well. */
  addLinkedRoom = (firstChannelId: number, groupName: string, subChannelId: number): void => {
    this.#findGroup(firstChannelId, groupName).subChannelIds.push(subChannelId)
  }

  #findGroup(firstChannelId: number, groupName: string): Group {
    const channel = this.state.firstChannels[firstChannelId]
    if (!channel) throw new Error(`No channel ${firstChannelId}`)
    const groups = channel.groupIds.flatMap((id) => this.state.groups[id] ?? [])
    return (
      groups.find(({ name }) => name === groupName) ??
      addSubChannelGroup(this.state, channel, groupName)
    )
  }

  join(firstChannelId: number, uid: number, member: Partial<Member> = {}): void {
    const joinedAt = this.now - 30 * DAY
    const members = this.state.members[firstChannelId]
    if (members) members[uid] = { uid, nickname: '', joinedAt, ...member }
  }

  write(subChannelId: number, ...messages: Message[]): void {
    this.#messages.set(subChannelId, [...(this.#messages.get(subChannelId) ?? []), ...messages])
  }

  /** Messages that were written there, the newest pin first: it is the one that shows. */
  pin(subChannelId: number, ...messages: Message[]): void {
    this.whenPlaced((sequenceOf) => {
      const [current = 0, ...earlier] = messages.map(sequenceOf)
      this.state.pins[subChannelId] = { current, earlier }
    })
  }

  /** For what names messages by their places, which are known once all are written. */
  whenPlaced(use: (sequenceOf: SequenceOf) => void): void {
    this.#placed.push(use)
  }

  /** Texts a minute apart, the first of them so long ago. */
  talk(subChannelId: number, ago: number, lines: [uid: number, text: string][]): void {
    const texts = lines.map(([uid, text], index) => ({
      uid,
      time: this.now - ago + index * MINUTE,
      elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }],
    }))
    this.write(subChannelId, ...texts)
  }

  /** So many messages at the end are new to this member. Without it all are since he joined. */
  leaveUnread(uid: number, counts: Record<number, number>): void {
    for (const [id, count] of Object.entries(counts)) this.#unread.push([uid, Number(id), count])
  }

  /** This member wants to be told of every message there. */
  switchNoticesOn(uid: number, ...subChannelIds: number[]): void {
    const switches = Object.fromEntries(subChannelIds.map((id) => [id, true]))
    this.state.noticeSwitches[uid] = { ...this.state.noticeSwitches[uid], ...switches }
  }

  /** The messages in their order, and the marks of who has read up to where. */
  finish(): { state: State; talk: ChatEntry[] } {
    const { state } = this
    for (const [uid, subChannelId, count] of this.#unread) {
      const mark = (this.#messages.get(subChannelId)?.length ?? 0) - count
      state.readMarks[uid] = { ...state.readMarks[uid], [subChannelId]: mark }
    }
    const rooms = [...this.#messages].map(
      ([id, messages]) => [id, sortBy(messages, ['time'])] as const,
    )
    const places = new Map(
      rooms.flatMap(([, messages]) => messages.map((message, index) => [message, index + 1])),
    )
    for (const use of this.#placed) use((message) => places.get(message) ?? 0)
    const talk = rooms.flatMap(([subChannelId, messages]) =>
      messages.map((message, index) => ({
        time: message.time,
        to: { firstChannelId: state.subChannels[subChannelId]?.firstChannelId ?? 0 },
        message: {
          subChannelId,
          sequence: index + 1,
          clientTime: message.time,
          random: index + 1,
          priority: 0,
          atUserList: [],
          cloudCustomData: '',
          ...message,
        },
      })),
    )
    return { state, talk: sortBy(talk, ['time']) }
  }
}

export type Seed = (community: Community) => void
