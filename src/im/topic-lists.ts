import { Subject, throttleTime } from 'rxjs'
import { defaultLogger } from '../log/page-log'
import { untilAnswered } from '../timing/useRetries'
import type { CachedGroup, ImGroup, ImTopic } from './im-records'

const PUBLISHING_PAUSE = 300
const LOADING_PAUSE = 1000
/** A refusal can't be told from a fault, and lasts. */
const MOST_TRIES = 6

interface Surroundings {
  isReady(): boolean
  load(groupID: string): Promise<ImTopic[]>
  /** Takes topics that have changed. */
  onUpdated(topics: ImTopic[]): void
  /** The topics that the cache holds of this group are others than before. */
  onStored(groupID: string): void
}

/**
 * The user's channels with their sub-channels, as the IM service tells them. However many there are,
 * their lists are fetched one a second, and changes are handed on a few times a second.
 */
export class TopicLists {
  #groups = new Map<string, CachedGroup>()
  readonly #awaited = new Set<string>()
  #pause: ReturnType<typeof setTimeout> | undefined
  readonly #updates$ = new Subject<void>()
  #updated: ImTopic[] = []

  constructor(private readonly surroundings: Surroundings) {
    this.#updates$
      .pipe(throttleTime(PUBLISHING_PAUSE, undefined, { leading: true, trailing: true }))
      .subscribe(() => this.#publish())
  }

  get(groupID: string): CachedGroup | undefined {
    return this.#groups.get(groupID)
  }

  getAll(): CachedGroup[] {
    return [...this.#groups.values()]
  }

  /** Keeps a record of its own: what reaches the page's store is frozen there. */
  put(group: ImGroup): CachedGroup {
    const known = this.get(group.groupID)
    const cached = { ...known, ...group, topicListCache: known?.topicListCache ?? {} }
    this.#groups.set(group.groupID, cached)
    return cached
  }

  putTopics(groupID: string, topics: readonly ImTopic[]): void {
    const { topicListCache } = this.get(groupID) ?? this.put({ groupID })
    for (const topic of topics) topicListCache[topic.topicID] = topic
    this.surroundings.onStored(groupID)
  }

  deleteTopics(groupID: string, topicIDs: readonly string[]): void {
    const group = this.get(groupID)
    if (!group) return
    for (const id of topicIDs) delete group.topicListCache[id]
    this.surroundings.onStored(groupID)
  }

  /** Takes one changed topic, of which others may follow at once. */
  update(topic: ImTopic): void {
    this.#updated.push(topic)
    this.#updates$.next()
  }

  /** Fetches the topics of these groups when their turn comes. */
  request(groupIDs: readonly string[]): void {
    for (const id of groupIDs) this.#awaited.add(id)
    this.resume()
  }

  /** Doesn't wait for answers: a group whose client never gives one must not hold up the others. */
  resume(): void {
    const [groupID] = this.#awaited
    if (!groupID || this.#pause !== undefined || !this.surroundings.isReady()) return
    this.#awaited.delete(groupID)
    const groups = this.#groups
    let tries = 0
    const load = async () => {
      tries += 1
      try {
        const topics = await this.surroundings.load(groupID)
        // The host has an empty list also where it could get none.
        return topics.length > 0 ? topics : undefined
      } catch (error) {
        defaultLogger.error('No topic list', groupID, error)
        return undefined
      }
    }
    untilAnswered(load, () => groups === this.#groups && tries < MOST_TRIES).then((topics) => {
      if (topics && groups === this.#groups) this.putTopics(groupID, topics)
    })
    this.#pause = setTimeout(() => {
      this.#pause = undefined
      this.resume()
    }, LOADING_PAUSE)
  }

  /** Late answers belong to the user who has left. */
  clear(): void {
    this.#groups = new Map()
    this.#awaited.clear()
    this.#updated = []
  }

  #publish() {
    const topics = this.#updated
    this.#updated = []
    if (topics.length === 0) return
    this.surroundings.onUpdated(topics)
    for (const topic of topics) this.putTopics(topic.groupID, [topic])
  }
}
