import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import type { ChatListMessage } from './chat-list-message'
import { isSticker, readBizData, readCustomData } from './custom-data'

const CARDS: Record<number, string> = {
  [EnumBizType.CollectionForm]: '[信息收集表]',
  [EnumBizType.DriveBlack]: '[一键上车]',
  [EnumBizType.Declare]: '[表态认领身份组]',
}

/** A message in a few words, as quotes have it. */
export function summaryOf(message: ChatListMessage): string {
  if (isSticker(message)) return '[表情]'
  switch (message.type) {
    case TYPES.MSG_TEXT:
      return message.payload?.text || (readCustomData(message).defaultDisplayText ?? '')
    case TYPES.MSG_IMAGE:
      return '[图片]'
    case TYPES.MSG_VIDEO:
      return '[视频]'
    case TYPES.MSG_CUSTOM:
      return CARDS[readBizData(message).bizType ?? 0] ?? '[抽奖活动]'
    default:
      return ''
  }
}
