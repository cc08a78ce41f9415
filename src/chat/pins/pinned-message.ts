import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { isSticker, readBizData, readCustomData } from '../../messages/custom-data'
import { readSticker } from '../../messages/media/sticker'
import { getSystemHint } from '../../messages/system-hint'
import {
  describeCollectionForm,
  describeDeclare,
  describeDriveBlack,
} from '../../messages/text/custom-payloads'
import { textOf } from '../../values/foreign'

/** Lines of the chat are texts among pins and to-dos. */
export function asMessage(message: ChatListMessage): ChatListMessage {
  const hint = getSystemHint(message)
  const text =
    hint?.bizType === EnumBizType.GroupNicknameRuleSetting
      ? hint.payloadText
      : hint?.bizType === EnumBizType.FreshmanWelcome && hint.nickname
        ? `${hint.nickname} ${hint.text}`
        : ''
  return text ? { ...message, type: TYPES.MSG_TEXT, payload: { text } } : message
}

function describeCard(message: ChatListMessage): string {
  const { bizType, data } = readBizData(message)
  switch (bizType) {
    case EnumBizType.LotteryStart:
      return textOf(data.lotteryDesc)
    case EnumBizType.CollectionForm:
      return describeCollectionForm(message, ' ') ?? ''
    case EnumBizType.DriveBlack:
      return describeDriveBlack(message, ' ') ?? ''
    case EnumBizType.Declare:
      return describeDeclare(message) ?? ''
    default:
      return ''
  }
}

/** A pinned message in one line. */
export function describePinned(message: ChatListMessage): string {
  if (isSticker(message)) return '[表情]'
  if (message.type === TYPES.MSG_IMAGE) return '[图片]'
  if (message.type === TYPES.MSG_VIDEO) return '[视频]'
  const text = message.type === TYPES.MSG_TEXT ? message.payload?.text : describeCard(message)
  return text?.trim() ? text : (readCustomData(message).defaultDisplayText ?? '')
}

const REDUCED = 2

/** Its picture, where it is or has one. */
export function thumbnailOf(message: ChatListMessage): string {
  if (isSticker(message)) return readSticker(message).url ?? ''
  const { imageInfoArray = [], snapshotUrl = '' } = message.payload ?? {}
  if (message.type === TYPES.MSG_VIDEO) return snapshotUrl
  const reduced = imageInfoArray.find(({ type }) => type === REDUCED)
  return message.type === TYPES.MSG_IMAGE ? reduced?.imageUrl || reduced?.url || '' : ''
}
