/** Where a message is drawn. */
export const MessageOrigin = {
  /** In the list of a chat. */
  MessageList: 1,
  /** Among the pinned messages. */
  TopPanel: 2,
  /** As the source of a to-do. */
  ToDoModal: 3,
} as const

export type MessageOrigin = (typeof MessageOrigin)[keyof typeof MessageOrigin]
