import { WebSocket } from 'ws'
import type { EngineFailure, ImPlugin } from '#common/engines/im'
import { Line, type LineListener } from '#common/im/line'
import { toPlain } from '#common/im/native-records'
import { toNativeTopic } from '#common/im/native-topic'
import type { ChatEvent, ChatTopic, SignInEnd, SignOfLife } from '#common/im/protocol'
import { Topics } from '#common/im/topics'
import { groupOfTopic } from '../../platform/im/ids'
import { type Listeners, tellListeners } from './listeners'

/** What the parts of one engine instance share: its line, its user and the user's topics. */
export class Session implements LineListener {
  readonly listeners: Listeners = {}
  readonly topics = new Topics(this)
  readonly line: Line
  /** Hash id of the signed-in user. */
  reader = ''
  #openTopicId = ''
  #heartbeat: Record<string, Uint8Array> = {}

  constructor(
    address: string,
    readonly plugin: ImPlugin,
  ) {
    this.line = new Line(() => openSocket(address), this)
  }

  async signIn(hashId: string, token: string): Promise<boolean> {
    // What the host told before the first sign-in is about this user already.
    if (this.reader && this.reader !== hashId) {
      this.#openTopicId = ''
      this.#heartbeat = {}
    }
    this.reader = hashId
    this.topics.clear()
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
      this.topics.hear(event, this.reader)
      tellListeners(this.listeners, event)
    }
    if (isLastPortion) this.topics.reportChanges()
  }
}

/** Connecting takes no longer than this. */
const HANDSHAKE_TIMEOUT = 10_000

function openSocket(address: string): WebSocket {
  const socket = new WebSocket(address, {
    handshakeTimeout: HANDSHAKE_TIMEOUT,
    // Whoever waits for an answer goes on before the next frame is read.
    allowSynchronousEvents: false,
  })
  // The close that follows says enough.
  socket.on('error', () => {})
  return socket
}
