import type { ChatMessage, ChatTopic } from '#common/im/protocol'
import { addUnread } from '#common/im/unread'

/** The user's topics as the platform last described them, and what has come in since. */
export class Topics {
  #topics = new Map<string, ChatTopic>()

  get(id: string): ChatTopic | undefined {
    return this.#topics.get(id)
  }

  put(topics: readonly ChatTopic[]): void {
    for (const topic of topics) this.#topics.set(topic.id, topic)
  }

  clear(): void {
    this.#topics.clear()
  }

  /** Counts a new message, unless the platform's description had it already. */
  add(message: ChatMessage, reader: string): void {
    const topic = this.#topics.get(message.topicId)
    if (!topic || message.sequence <= (topic.lastMessage?.sequence ?? 0)) return
    topic.lastMessage = message
    addUnread(topic.unread, message, message.sender.hashId, reader)
  }

  /** Takes over a message that has changed. */
  replace(message: ChatMessage): void {
    const topic = this.#topics.get(message.topicId)
    if (topic?.lastMessage?.id === message.id) topic.lastMessage = message
  }
}
