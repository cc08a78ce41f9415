import type { MessageType } from '#bridge/im/elements/message-type'
import type { Group } from '#bridge/im/records/group'
import type { MessagePayload } from '#bridge/im/records/page-message'
import type { Topic } from '#bridge/im/records/topic'

/** A message as both IM clients give it. Further fields depend on the client. */
export interface ImMessage {
  ID: string | 0
  type: MessageType | undefined
  payload: MessagePayload | undefined
  conversationID: string
  conversationType: string
  /** The topic's id. */
  to: string | undefined
  from: string
  /** Seconds. */
  time: number
  /** "unSend" on a message that the user has just written. */
  status: string | number | undefined
  isRevoked: boolean
  isSystemMessage?: boolean | undefined
  nick: string
  avatar: string
  nameCard: string
  atUserList: string[]
  /** JSON text that travels with the message. */
  cloudCustomData: string
  senderCustomInfo?: string
  /** What the server says to the sender alone, as JSON text. */
  resultData?: string
  /** The place in the topic, from 1; 0 until the server has stored the message. */
  sequence: number | undefined
  clientSequence: number
  clientTime: number
  isRead: boolean
  /** Told how much of an upload is done, from 0 to 1. */
  onProgress?: ((done: number) => void) | undefined
}

/** The message as the server has stored it, or why it has not. */
export type SendResult = { code: 0; message: ImMessage } | { code: number; message: string }

/** A sub-channel with the user's counters. */
export type ImTopic = Omit<Topic, 'lastMessage'> & { lastMessage: ImMessage | undefined }

/** A first-level channel, as far as its client describes it. */
export interface ImGroup extends Partial<Group> {
  groupID: string
}

export interface CachedGroup extends ImGroup {
  /** By topic id. */
  topicListCache: Record<string, ImTopic>
}

interface Page {
  messageList: ImMessage[]
  isCompleted: boolean
  /** -1 where the page could not be had: it can be asked for again. */
  error?: -1
}

/** The newest messages of a conversation. */
export interface LatestPage extends Page {
  nextReqMessageID: number | string | undefined
}

/** The messages from a given one on. */
export interface HoppingPage extends Page {
  nextMessageSeq: number
}
