import type { MessagePayload } from '#bridge/im/records/page-message'
import { TYPES } from '#common/im/types'
import { readable } from '../values/foreign'

/** "unSend" from writing a message until the server's answer. */
export type MessageStatus = 'unSend' | 'success' | 'fail'

/** A reaction under a message, with how many chose it. */
export interface ReactionEntry {
  declareEmoticonId: number | string
  /** Its name. */
  declareEmoticonContent?: string
  count?: number
  /** 1 where the user is one of them. */
  hasClick?: number
}

/** A message as lists hold and draw it: plain data that is replaced, never changed. */
export interface ChatListMessage {
  /** Stays the same as long as a list holds the message: its own ones keep the id of their draft. */
  ID: string
  /** Place in the sub-channel, from 1; 0 as long as the server has not stored the message. */
  sequence: number
  /** Seconds. */
  time: number
  /** Hash uid of the sender. */
  from: string
  nick: string
  avatar: string
  type: string | undefined
  payload: MessagePayload | undefined
  /** JSON text, see `CloudCustomData`. */
  cloudCustomData: string
  /** JSON text of the server. */
  senderCustomInfo: string
  atUserList: string[]
  status: MessageStatus
  isRevoked: boolean

  /** Whether the sender's header stands above it. */
  hasUserInfo?: boolean
  /** When the messages under this header began, in seconds. */
  firstMergeTime?: number
  /** Folded texts are followed by a new header. */
  localNextNewMerge?: boolean
  emojiList?: ReactionEntry[]
  /** The server's id of an own message. */
  successID?: string
  /** Why it was not sent. */
  errorReason?: string
  errorCode?: number
}

/** Kinds that this client doesn't know have no content, and no row. */
export const hasRow = ({ type, payload }: Pick<ChatListMessage, 'type' | 'payload'>): boolean =>
  payload !== undefined && type !== TYPES.MSG_GRP_SYS_NOTICE

/** A record of the IM service, received or on its way out. */
export interface IMRecord {
  ID?: string | number | undefined
  sequence?: number | undefined
  time?: number | undefined
  from?: string | undefined
  nick?: string | undefined
  avatar?: string | undefined
  type?: string | undefined
  payload?: MessagePayload | undefined
  cloudCustomData?: string | undefined
  senderCustomInfo?: string | undefined
  atUserList?: string[] | undefined
  status?: string | number | undefined
  isRevoked?: boolean | undefined
}

/** Copies what lists use: records that are being sent go on changing. */
export function toChatListMessage(record: IMRecord): ChatListMessage {
  const { status, payload } = record
  return {
    ID: String(record.ID || ''),
    sequence: record.sequence ?? 0,
    time: record.time ?? 0,
    from: record.from ?? '',
    nick: record.nick ?? '',
    avatar: record.avatar ?? '',
    type: record.type,
    payload: payload && { ...payload, ...(payload.data && { data: readable(payload.data) }) },
    cloudCustomData: readable(record.cloudCustomData),
    senderCustomInfo: record.senderCustomInfo ?? '',
    atUserList: record.atUserList ?? [],
    status: status === 'unSend' || status === 'fail' ? status : 'success',
    isRevoked: record.isRevoked ?? false,
  }
}
