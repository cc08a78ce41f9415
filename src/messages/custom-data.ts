import { isPlainObject } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { parseJson } from '../text/json'
import { either, line, number, numberOf, optional, text, textOf } from '../values/foreign'
import type { ChatListMessage } from './chat-list-message'

const room = v.looseObject({
  firstChannelId: v.optional(text, ''),
  secondChannelId: v.optional(text, ''),
  name: text,
  type: v.optional(text, ''),
})

const mention = v.looseObject({
  atType: v.fallback(v.picklist([1, 2, 3]), 1),
  atIndex: v.optional(number, 0),
  hashUid: v.optional(text, ''),
  nickname: text,
  channelNickname: v.optional(text, ''),
  identityId: optional(text),
})

/** The quoted message of a reply. */
const MessageReply = v.looseObject({
  msgId: optional(text),
  summary: optional(text),
  nickName: optional(line),
  channelNickname: optional(line),
  msgType: optional(number),
  seq: optional(number),
})

const CustomData = v.looseObject({
  linkTargetTopic: optional(v.array(room)),
  atUserOrder: optional(v.array(mention)),
  atUsers: optional(v.record(v.string(), text)),
  atUserSource: optional(number),
  msgMergeType: optional(v.array(either)),
  showTagList: optional(v.array(either)),
  messageReply: optional(MessageReply),
  recall: optional(
    v.looseObject({
      recallOperatorId: optional(text),
      recallOperatorName: optional(line),
      recallOperatorGroupName: optional(line),
    }),
  ),
  senderCustomInfo: optional(v.looseObject({ channelNickname: optional(line) })),
  subType: optional(text),
  defaultDisplayText: optional(text),
})

/**
 * What travels with a message beside its content. Its sender has written it: what isn't named here
 * has to be checked by whoever uses it.
 */
export type CloudCustomData = v.InferOutput<typeof CustomData>
export type MessageReply = v.InferOutput<typeof MessageReply>

/** The content of a custom message: `textOf` and `numberOf` read its fields. */
interface BizData {
  bizType?: number
  data: Record<string, unknown>
}

type Message = Pick<ChatListMessage, 'type' | 'payload' | 'cloudCustomData'>

function toRecord(value: unknown): Record<string, unknown> {
  return isPlainObject(value) ? (value as Record<string, unknown>) : {}
}

export function readCustomData({
  cloudCustomData,
}: Pick<Message, 'cloudCustomData'>): CloudCustomData {
  return v.parse(CustomData, toRecord(parseJson(cloudCustomData)))
}

/** Other messages than custom ones have no such data. */
export function readBizData({ type, payload }: Pick<Message, 'type' | 'payload'>): BizData {
  if (type !== TYPES.MSG_CUSTOM) return { data: {} }
  const { bizType, data } = toRecord(parseJson(payload?.data))
  return { bizType: numberOf(bizType), data: toRecord(data) }
}

/** Stickers travel as elements of their own or as pictures. */
export const isSticker = (message: Message) =>
  message.type === TYPES.MSG_FACE || readCustomData(message).subType === 'face'

export const isImageOrVideo = (message: Message) =>
  message.type === TYPES.MSG_VIDEO || (message.type === TYPES.MSG_IMAGE && !isSticker(message))

/** The lottery that a card announces. */
export function lotteryOf(message: Message): string | undefined {
  const { bizType, data } = readBizData(message)
  const isLottery = bizType === EnumBizType.LotteryStart && Boolean(data.lotteryId)
  return (isLottery && textOf(data.lotteryId)) || undefined
}
