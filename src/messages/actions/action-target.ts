import type { ChatListMessage } from '../chat-list-message'
import type { MessageOrigin } from '../message-origin'

/** The message that an action is about, with its room. It stays the same until the action ends. */
export interface ActionTarget {
  message: ChatListMessage
  firstChannelId: number
  secondChannelId: number
  origin: MessageOrigin
}
