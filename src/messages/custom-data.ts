import { isPlainObject } from 'es-toolkit'
import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { parseJson } from '../text/json'
import type { ChatListMessage } from './chat-list-message'
import type { TextMarks } from './text/parts'

/** What travels with a message beside its content. Readers take only what they know. */
export interface CloudCustomData extends TextMarks {
  msgMergeType?: (number | string)[]
  showTagList?: (number | string)[]
  messageReply?: MessageReply
  recall?: {
    recallOperatorId?: string
    recallOperatorName?: string
    recallOperatorGroupName?: string
  }
  senderCustomInfo?: { channelNickname?: string }
  card?: { data?: Record<string, unknown>[] }
  subType?: string
  [key: string]: unknown
}

/** The quoted message of a reply. */
export interface MessageReply {
  msgId?: string
  summary?: string
  nickName?: string
  channelNickname?: string
  msgType?: number
  seq?: number
}

/** The content of a custom message. */
interface BizData {
  bizType?: number
  data: Record<string, unknown>
}

type Message = Pick<ChatListMessage, 'type' | 'payload' | 'cloudCustomData'>

function toRecord(value: unknown): Record<string, unknown> {
  return isPlainObject(value) ? (value as Record<string, unknown>) : {}
}

export function readCustomData({ cloudCustomData }: Pick<Message, 'cloudCustomData'>) {
  return toRecord(parseJson(cloudCustomData)) as CloudCustomData
}

/** Other messages than custom ones have no such data. */
export function readBizData({ type, payload }: Pick<Message, 'type' | 'payload'>): BizData {
  if (type !== TYPES.MSG_CUSTOM) return { data: {} }
  const { bizType, data } = toRecord(parseJson(payload?.data))
  return { bizType: Number(bizType), data: toRecord(data) }
}

/** Stickers travel as elements of their own or as pictures. */
export const isSticker = (message: Message) =>
  message.type === TYPES.MSG_FACE || readCustomData(message).subType === 'face'

export const isImageOrVideo = (message: Message) =>
  message.type === TYPES.MSG_VIDEO || (message.type === TYPES.MSG_IMAGE && !isSticker(message))

/** The lottery that a card announces. */
export function lotteryOf(message: Message): string | undefined {
  const { bizType, data } = readBizData(message)
  return bizType === EnumBizType.LotteryStart && data.lotteryId ? String(data.lotteryId) : undefined
}
