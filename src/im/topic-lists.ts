import { Subject, throttleTime } from 'rxjs'
import { defaultLogger } from '../log/page-log'
import { sleep } from '../timing/sleep'
import type { CachedGroup, ImGroup, ImTopic } from './im-records'

const PUBLISHING_PAUSE = 300
const LOADING_PAUSE = 1000
/** They take two minutes: a refusal can't be told from a fault, and lasts. */
const MOST_TRIES = 8

interface Surroundings {
  /** Whether the client that serves this group can be asked. */
  isReady(groupID: string): boolean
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
  /** How often each was asked for in vain. */
  readonly #awaited = new Map<string, number>()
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
    for (const id of groupIDs) this.#awaited.set(id, 0)
    this.resume()
  }

  /** Doesn't wait for answers: a group whose client never gives one must not hold up the others. */
  resume(): void {
    if (this.#pause !== undefined) return
    const next = [...this.#awaited].find(([groupID]) => this.surroundings.isReady(groupID))
    if (!next) return
    const [groupID, failures] = next
    this.#awaited.delete(groupID)
    this.#load(groupID, failures)
    this.#pause = setTimeout(() => {
      this.#pause = undefined
      this.resume()
    }, LOADING_PAUSE)
  }

  async #load(groupID: string, failures: number): Promise<void> {
    const groups = this.#groups
    const topics = await this.surroundings.load(groupID).catch((error) => {
      defaultLogger.error('No topic list', groupID, error)
      return []
    })
    if (groups !== this.#groups) return
    // The host has an empty list also where it could get none.
    if (topics.length > 0) {
      this.putTopics(groupID, topics)
      return
    }
    if (failures + 1 === MOST_TRIES) return
    await sleep(LOADING_PAUSE * 2 ** failures)
    if (groups !== this.#groups || this.#awaited.has(groupID)) return
    this.#awaited.set(groupID, failures + 1)
    this.resume()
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
