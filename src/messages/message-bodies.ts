import type { ComponentType } from 'react'
import { ClaimCard } from './cards/ClaimCard'
import { FormCard } from './cards/FormCard'
import { TeamUpCard } from './cards/TeamUpCard'
import type { ChatListMessage } from './chat-list-message'
import { LotteryCard } from './lotteries/LotteryCard'
import { FaceMessage } from './media/FaceMessage'
import { ImageMessage } from './media/ImageMessage'
import { VideoMessage } from './media/VideoMessage'
import { kindOf, type MessageKind } from './message-kinds'
import type { MessageOrigin } from './message-origin'
import { TextMessage } from './text/TextMessage'

export interface MessageBodyProps {
  message: ChatListMessage
  firstChannelId: number
  secondChannelId: number
  origin: MessageOrigin
}

/** How each kind of message is drawn; the others are lines, or unknown to this client. */
const BODIES: { readonly [Kind in MessageKind]?: ComponentType<MessageBodyProps> } = {
  text: TextMessage,
  image: ImageMessage,
  sticker: FaceMessage,
  video: VideoMessage,
  lottery: LotteryCard,
  collectionForm: FormCard,
  driveBlack: TeamUpCard,
  declare: ClaimCard,
}

export function bodyOf(message: ChatListMessage): ComponentType<MessageBodyProps> | undefined {
  const kind = kindOf(message)
  return kind && BODIES[kind]
}
