import type { MessageType } from './message-type'

/** A part of a message's body. */
export abstract class MessageElement {
  abstract readonly type: MessageType
  abstract readonly content: object | undefined

  /** Whether it holds what a message of its kind can't go without. */
  sendable(): boolean {
    return false
  }
}
