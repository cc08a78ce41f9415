/*
 * Puts one session behind the interface that the host calls. The message and group managers share
 * that session, so they work on the same line, topics and listeners. Listeners are stored in the
 * session's record, from which later events are told.
 */
import type {
  ImConnectionListener,
  ImGroupListener,
  ImInstance,
  ImPlugin,
  ImSimpleMessageListener,
} from '#common/engines/im'
import { GroupManager } from './group-manager'
import { MessageManager } from './message-manager'
import { Session } from './session'

export class Instance implements ImInstance {
  #session: Session
  #messages: MessageManager
  #groups: GroupManager

  constructor(platform: string, plugin: ImPlugin) {
    // The session comes first, because both managers take it in their constructors.
    this.#session = new Session(platform, plugin)
    this.#messages = new MessageManager(this.#session)
    this.#groups = new GroupManager(this.#session)
  }

  GetMessageManager(): MessageManager {
    return this.#messages
  }

  GetGroupManager(): GroupManager {
    return this.#groups
  }

  AddSDKListener(listener: ImConnectionListener): void {
    // There is one slot for each kind of listener: adding another replaces the one before.
    this.#session.listeners.connection = listener
  }

  AddSimpleMsgListener(listener: ImSimpleMessageListener): void {
    this.#session.listeners.simple = listener
  }

  AddGroupListener(listener: ImGroupListener): void {
    this.#session.listeners.group = listener
  }

  Login(userHashId: string, shortToken: string): Promise<boolean> {
    return this.#session.signIn(userHashId, shortToken)
  }

  async Logout(): Promise<void> {
    // Nothing is awaited here, so the promise resolves as soon as signOut has returned.
    this.#session.line.signOut()
  }

  SetHeartbeatData(type: string, data: Uint8Array): void {
    this.#session.setHeartbeat(type, data)
  }
}
