import { uniq } from 'es-toolkit'
import type { EngineFailure, ImPlugin } from '#common/engines/im'
import type { ChatEvent, ChatTopic, SignInEnd, SignOfLife } from '#common/im/protocol'
import { groupOfTopic } from '../../platform/im/ids'
import { Line, type LineListener } from './line'
import { type Listeners, tellListeners } from './listeners'
import { toPlain } from './native-records'
import { toNativeTopic } from './native-topic'
import { Topics } from './topics'

/** What the parts of one engine instance share: its line, its user and the user's topics. */
export class Session implements LineListener {
  readonly listeners: Listeners = {}
  readonly topics = new Topics()
  readonly line: Line
  /** Hash id of the signed-in user. */
  reader = ''
  #openTopicId = ''
  #heartbeat: Record<string, Uint8Array> = {}
  #changedTopics = new Set<string>()

  constructor(
    address: string,
    readonly plugin: ImPlugin,
  ) {
    this.line = new Line(address, this)
  }

  async signIn(hashId: string, token: string): Promise<boolean> {
    // What the host told before the first sign-in is about this user already.
    if (this.reader && this.reader !== hashId) {
      this.#openTopicId = ''
      this.#heartbeat = {}
    }
    this.reader = hashId
    this.topics.clear()
    this.#changedTopics.clear()
    const isSignedIn = await this.line.signIn(hashId, token)
    // Without the topics at hand the first messages would be reported late.
    if (isSignedIn && this.plugin.AutoSyncCommunity()) this.loadTopics().catch(() => {})
    return isSignedIn
  }

  async loadTopics(groupId?: string): Promise<ChatTopic[]> {
    const topics = await this.line.ask('topics', groupId ? { groupId } : {})
    this.topics.put(topics)
    return topics
  }

  toNative(topic: ChatTopic) {
    const groupId = groupOfTopic(topic.id)
    return toNativeTopic(topic, this.reader, (id) => this.plugin.IsAtCustom(groupId, id))
  }

  reportTopic(topic: ChatTopic): void {
    this.listeners.group?.OnTopicChanged(groupOfTopic(topic.id), this.toNative(topic))
  }

  openTopic(topicId: string): void {
    this.#openTopicId = topicId
    this.line.giveSignOfLife()
  }

  /** Does nothing where another topic has been opened since. */
  closeTopic(topicId: string): void {
    if (this.#openTopicId === topicId) this.openTopic('')
  }

  setHeartbeat(type: string, data: Uint8Array): void {
    this.#heartbeat[type] = data
    this.line.giveSignOfLife()
  }

  signOfLife(): SignOfLife {
    return {
      openTopicId: this.#openTopicId,
      data: toPlain({ ...this.plugin.GetHeartbeatData(), ...this.#heartbeat }),
    }
  }

  onConnecting(): void {
    this.listeners.connection?.OnConnecting()
  }

  onConnected(): void {
    this.listeners.connection?.OnConnectSuccess()
  }

  onDisconnected({ errorCode, errorMsg }: EngineFailure): void {
    this.listeners.connection?.OnConnectFailed(errorCode, errorMsg)
  }

  onEnded(reason: SignInEnd): void {
    if (reason === 'kicked') this.listeners.connection?.OnKickedOffline()
    else this.listeners.connection?.OnUserSigExpired()
  }

  onEvents(events: ChatEvent[], isLastPortion: boolean): void {
    for (const event of events) {
      if (event.type === 'message') {
        this.topics.add(event.message, this.reader)
        this.#changedTopics.add(event.message.topicId)
      } else if (event.type === 'change') {
        this.topics.replace(event.message)
      }
      tellListeners(this.listeners, event)
    }
    if (isLastPortion) this.#reportChanges()
  }

  #reportChanges(): void {
    const changed = [...this.#changedTopics]
    this.#changedTopics.clear()
    const report = () => {
      for (const id of changed) {
        const topic = this.topics.get(id)
        if (topic) this.reportTopic(topic)
      }
    }
    // New topics, and those of a channel that the user only visits.
    const unknown = changed.filter((id) => !this.topics.get(id))
    const loads = uniq(unknown.map(groupOfTopic)).map((groupId) => this.loadTopics(groupId))
    if (loads.length > 0) Promise.all(loads).then(report, () => {})
    else report()
  }
}
