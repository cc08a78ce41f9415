import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { isSticker } from '../../messages/custom-data'
import { readSticker } from '../../messages/media/sticker'
import { getSystemHint } from '../../messages/system-hint'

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

const REDUCED = 2

/** Its picture, where it is or has one. */
export function thumbnailOf(message: ChatListMessage): string {
  if (isSticker(message)) return readSticker(message).url ?? ''
  const { imageInfoArray = [], snapshotUrl = '' } = message.payload ?? {}
  if (message.type === TYPES.MSG_VIDEO) return snapshotUrl
  const reduced = imageInfoArray.find(({ type }) => type === REDUCED)
  return message.type === TYPES.MSG_IMAGE ? reduced?.imageUrl || reduced?.url || '' : ''
}
