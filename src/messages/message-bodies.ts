import type { ComponentType } from 'react'
import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { ClaimCard } from './cards/ClaimCard'
import { FormCard } from './cards/FormCard'
import { TeamUpCard } from './cards/TeamUpCard'
import type { ChatListMessage } from './chat-list-message'
import { isSticker, readBizData } from './custom-data'
import { LotteryCard } from './lotteries/LotteryCard'
import { FaceMessage } from './media/FaceMessage'
import { ImageMessage } from './media/ImageMessage'
import { VideoMessage } from './media/VideoMessage'
import type { MessageOrigin } from './message-origin'
import { TextMessage } from './text/TextMessage'

export interface MessageBodyProps {
  message: ChatListMessage
  firstChannelId: number
  secondChannelId: number
  origin: MessageOrigin
}

/** How each kind of message is drawn. */
const BODIES = {
  text: TextMessage,
  image: ImageMessage,
  sticker: FaceMessage,
  video: VideoMessage,
  lottery: LotteryCard,
  collectionForm: FormCard,
  driveBlack: TeamUpCard,
  declare: ClaimCard,
} satisfies Record<string, ComponentType<MessageBodyProps>>

const KINDS: Record<string, keyof typeof BODIES> = {
  [TYPES.MSG_TEXT]: 'text',
  [TYPES.MSG_IMAGE]: 'image',
  [TYPES.MSG_VIDEO]: 'video',
}

const CARDS: Record<number, keyof typeof BODIES> = {
  [EnumBizType.LotteryStart]: 'lottery',
  [EnumBizType.CollectionForm]: 'collectionForm',
  [EnumBizType.DriveBlack]: 'driveBlack',
  [EnumBizType.Declare]: 'declare',
}

/** Nothing for custom messages that this client doesn't know. */
export function bodyOf(message: ChatListMessage): ComponentType<MessageBodyProps> | undefined {
  const kind = isSticker(message)
    ? 'sticker'
    : (KINDS[message.type ?? ''] ?? CARDS[readBizData(message).bizType ?? 0])
  return kind && BODIES[kind]
}
