/** Kinds of a sub-channel that the seed uses; the web API knows more. */
export const SubChannelType = { chat: 1, voice: 3 } as const
export const ChannelType = { game: 1, hobby: 2 } as const
export const GroupType = { normal: 1, archive: 2 } as const

/** Raise this when records change in a way that older state files don't fit. */
export const STATE_VERSION = 1

/** Everything that the platform remembers. Tables that a state file lacks come from the seed. */
export interface State {
  accounts: Record<number, Account>
  /** Signed-in devices by the hash of their long token. */
  sessions: Record<string, Session>
  /** What stands for a signed-in device in its calls, by the hash of the short token. */
  shortTokens: Record<string, ShortToken>
  firstChannels: Record<number, FirstChannel>
  groups: Record<number, Group>
  subChannels: Record<number, SubChannel>
  /** By first-level channel, then by user. */
  members: Record<number, Record<number, Member>>
  /** By sub-channel, in the order of their sequence numbers. */
  messages: Record<number, Message[]>
}

export interface Account {
  uid: number
  /** The id by which users know each other in chats and member lists. */
  hashUid: string
  nickname: string
  /** Id in the picture store, as every picture of these records. */
  avatar: string
}

export interface Session {
  uid: number
  longTokenId: number
}

export interface ShortToken {
  /** Hash of the session's long token. */
  session: string
  /** Hash of the JWT that was handed out with it. */
  jwtToken: string
  /** Seconds since 1970, as clients read it. */
  expiresAt: number
}

export interface FirstChannel {
  id: number
  name: string
  type: number
  ownerUid: number
  avatar: string
  banner: string
  defaultSubChannelId: number
  /** In display order. */
  groupIds: number[]
}

export interface Group {
  id: number
  firstChannelId: number
  name: string
  type: number
  /** In display order. */
  subChannelIds: number[]
}

export interface SubChannel {
  id: number
  firstChannelId: number
  name: string
  type: number
}

export interface Member {
  uid: number
  /** Nickname in this first-level channel, empty without one. */
  nickname: string
  /** Milliseconds since 1970, as every time in these records. */
  joinedAt: number
}

export interface Message {
  id: string
  sequence: number
  uid: number
  time: number
  /** Name and content of each element, as clients send them. */
  elements: { type: string; content: unknown }[]
  cloudCustomData: string
}
