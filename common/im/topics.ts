import { uniq } from 'es-toolkit'
import { defaults } from '../config/table'
import { createImIds } from './ids'
import type { ChatEvent, ChatMessage, ChatTopic } from './protocol'
import { addUnread } from './unread'

const { getGroupIDByTopicID } = createImIds(defaults)

interface Client {
  /** Asks the platform for the topics of a group, and puts them here. */
  loadTopics(groupId: string): Promise<unknown>
  reportTopic(topic: ChatTopic): void
}

/** The user's topics as the platform last described them, and what has come in since. */
export class Topics {
  #topics = new Map<string, ChatTopic>()
  #changed = new Set<string>()

  constructor(private client: Client) {}

  get(id: string): ChatTopic | undefined {
    return this.#topics.get(id)
  }

  put(topics: readonly ChatTopic[]): void {
    for (const topic of topics) this.#topics.set(topic.id, topic)
  }

  clear(): void {
    this.#topics.clear()
    this.#changed.clear()
  }

  hear(event: ChatEvent, reader: string): void {
    if (event.type === 'message') {
      this.add(event.message, reader)
      this.#changed.add(event.message.topicId)
    } else if (event.type === 'change') {
      this.replace(event.message)
    }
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

  /** Reports the topics that have heard of new messages since the last time. */
  reportChanges(): void {
    const changed = [...this.#changed]
    this.#changed.clear()
    const report = () => {
      for (const id of changed) {
        const topic = this.get(id)
        if (topic) this.client.reportTopic(topic)
      }
    }
    // New topics, and those of a channel that the user only visits.
    const unknown = changed.filter((id) => !this.get(id)).map(getGroupIDByTopicID)
    const loads = uniq(unknown).map((groupId) => this.client.loadTopics(groupId))
    if (loads.length > 0) Promise.all(loads).then(report, () => {})
    else report()
  }
}
