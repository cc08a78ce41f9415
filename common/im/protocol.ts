import type { NativeElement } from '../engines/im-records'

/*
 * How IM clients speak with the local platform: JSON texts over a WebSocket to its main host.
 *
 * The native engine connects to `IM_PATH`, a page of the application to `WEB_IM_PATH`. The first
 * text is `{ id, name: 'signIn', value }`, each later one asks something of `ChatRequests` in the
 * same form. Answers come under the request's id, and between them what others do (`PlatformFrame`).
 * A channel is served on one of the two paths, where its messages are sent and read and all that
 * happens in it is heard; `groups` and `topics` are answered on both. What concerns one user or
 * everybody is heard by native engines.
 */
export const IM_PATH = '/local/im'
export const WEB_IM_PATH = '/local/im/web'

/** The form that a record of the engine has in JSON: bytes as their text, integers as numbers. */
export type Plain<Value> = Value extends Uint8Array
  ? string
  : Value extends bigint
    ? number
    : Value extends object
      ? { [Key in keyof Value]: Plain<Value[Key]> }
      : Value

export interface ChatMessage {
  /** Decimal digits. */
  id: string
  topicId: string
  /** Rises from 1 in every topic, without gaps. */
  sequence: number
  sender: ChatUser
  /** Milliseconds since 1970 on the platform's clock, as every time here. */
  time: number
  clientTime: number
  random: number
  priority: number
  atUserList: string[]
  cloudCustomData: string
  elements: Plain<NativeElement>[]
  isRevoked?: boolean
}

export interface ChatUser {
  hashId: string
  nickname: string
  avatar: string
  /** Empty without one. */
  channelNickname: string
}

export type Draft = Pick<
  ChatMessage,
  'topicId' | 'clientTime' | 'random' | 'priority' | 'atUserList' | 'cloudCustomData' | 'elements'
>

/** What a reader has not read yet of one topic. */
export interface Unread {
  /** Messages of others. */
  count: number
  /** Messages of the reader. */
  ownCount: number
  /** Those that may mention the reader: only the reader's engine knows the identity groups. */
  mentions: Pick<ChatMessage, 'sequence' | 'atUserList'>[]
}

export interface ChatTopic {
  id: string
  name: string
  /** Sequence of the last message that counts as read. */
  readSequence: number
  lastMessage?: ChatMessage
  unread: Unread
}

export interface ChatGroup {
  id: string
  name: string
  type: number
  avatar: string
  owner: string
  memberCount: number
  /** The reader as a member. */
  self: { channelNickname: string; joinedAt: number }
}

/** What clients hear beside messages. */
export type Announcement =
  | { type: 'notice'; bizType: number; data: unknown }
  | { type: 'topicCreated'; topicId: string }
  | { type: 'topicsDeleted'; topicIds: string[] }
  | { type: 'membersEntered' | 'membersLeft'; members: ChatUser[] }
  | { type: 'membersInvited' | 'membersKicked'; members: ChatUser[]; operator: ChatUser }

export type ChatEvent =
  | { type: 'message' | 'change'; message: ChatMessage }
  | { type: 'announcement'; to: { groupId: string } | 'user' | 'all'; announcement: Announcement }

/** What an engine says of its user from time to time. */
export interface SignOfLife {
  /** Empty without one. Visitors hear of a channel as its members do while a topic of it is open. */
  openTopicId: string
  data: Record<string, string>
}

/** What a client asks, each with one value. */
export interface ChatRequests {
  /**
   * The first request on every connection. It ends the user's other connection of the same path, or
   * takes up the earlier sign-in of this id, as long as no other has followed it. With a position
   * the client gets all that it has missed since.
   */
  signIn(user: {
    hashId: string
    /** Of the signed-in device; on the web path the signature that `bjSign` gives. */
    token: string
    signInId?: string
    position?: number
    life?: SignOfLife
  }): { signInId: string }
  groups(all: object): ChatGroup[]
  /** Of one group, joined or not, or of all that the user has joined. */
  topics(of: { groupId?: string }): ChatTopic[]
  /**
   * Oldest first. The page goes from the message of this sequence on to older or newer ones; without
   * a start it is the newest page.
   */
  history(page: {
    topicId: string
    from?: { sequence: number; isNewer: boolean }
    count: number
  }): ChatMessage[]
  find(ids: string[]): ChatMessage[]
  /** A draft that arrives again, after a cut, is stored once. The result is JSON text. */
  send(draft: Draft): { message: ChatMessage; result?: string }
  revoke(id: string): ChatMessage
  /** Marks what the engine had received at this position, of a topic or of all topics of a group. */
  markRead(mark: { id: string; position: number }): ChatTopic[]
  /** Pages have nothing to say and learn from the answer that their line works. */
  signOfLife(life?: SignOfLife): void
}

export type RequestName = keyof ChatRequests
export type RequestValue<Name extends RequestName> = Parameters<ChatRequests[Name]>[0]
export type RequestAnswer<Name extends RequestName> = ReturnType<ChatRequests[Name]>

export interface RequestFrame {
  id: number
  name: string
  value: unknown
}

/** Position: how much has happened on the platform so far. Clients resume from there. */
export type PlatformFrame =
  | { id: number; position: number; value?: unknown }
  | { id: number; refusal: { code: number; text: string } }
  | { events: ChatEvent[]; position: number; isLast: boolean }
  | { ended: SignInEnd }

/** The user signed in elsewhere, or the token is no longer valid. */
export type SignInEnd = 'kicked' | 'expired'
