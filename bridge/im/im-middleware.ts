import type { SendResult as EngineAnswer } from '#common/engines/im-records'
import { OUT_EVENT } from '#common/im/events'
import { toText } from '#common/im/utf8'
import { type ImLoginInfo, IPC_IM_EVENT } from '#common/ipc/im'
import { logger } from '../logger'
import { historyPage, NEWER, nextSequence } from './history'
import { relayHostEvents } from './host-events'
import { ipcInvoke } from './ipc-invoke'
import { MessageClient } from './message-client'
import { handelMessageCtDot, toSendRequest } from './outgoing'
import type { PageEvents } from './page-events'
import { CreateMessageModule } from './records/create-message-module'
import { toGroup } from './records/group'
import { fromTopicMessage, type MessageCppBack } from './records/message-cpp-back'
import type { MessageJsSdk } from './records/message-js-sdk'
import { toTopic } from './records/topic'
import { type SendFailure, toSendFailure } from './send-failure'
import { getIDByConversationID } from './topic-ids'
import { UploadModule } from './upload-module'

interface Conversation {
  conversationID: string
  count?: number
}

/** The message as the server has stored it, or why it has not. */
export type SendResult = { code: 0; message: MessageCppBack } | SendFailure

/**
 * The page's client of the IM engine in the host. Calls, answers and events have the form that the
 * IM service's web client gives them, so that pages treat both ways to the service alike.
 */
export class IMMiddleware extends MessageClient<PageEvents> {
  static SDKAppID = 0
  static uploadModule = new UploadModule(0, '')
  static createMessageModule: CreateMessageModule | undefined

  loginInfo: Partial<ImLoginInfo> | undefined

  /** Doesn't wait for the engine: its failure shows at the sign-in. */
  static create({ SDKAppID }: { SDKAppID: number }): IMMiddleware {
    IMMiddleware.SDKAppID = SDKAppID
    const env = Number(hostChannel.environment.config.IM_ENV ?? 0)
    ipcInvoke(IPC_IM_EVENT.IM_CREATE, { SDKAppID, env }).catch((error) =>
      logger.error('IM create', error),
    )
    return new IMMiddleware()
  }

  constructor() {
    super()
    relayHostEvents(this)
  }

  /** Signed in only when it answers "succes". */
  async login(info: ImLoginInfo): Promise<unknown> {
    const { userHashId, userId } = info
    logger.info('IM login', { userHashId, userId })
    // With a new token the same user goes on, and so do his uploads.
    if (userHashId !== this.loginInfo?.userHashId) {
      IMMiddleware.uploadModule.end()
      IMMiddleware.createMessageModule = new CreateMessageModule(userHashId)
      IMMiddleware.uploadModule = new UploadModule(IMMiddleware.SDKAppID, info.did)
    }
    this.loginInfo = info
    return ipcInvoke(IPC_IM_EVENT.IM_LOGIN, info)
  }

  updateLoginInfo(info: Partial<ImLoginInfo>) {
    this.loginInfo = { ...this.loginInfo, ...info }
  }

  clearSdk() {
    IMMiddleware.uploadModule.end()
    this.loginInfo = undefined
    return ipcInvoke(IPC_IM_EVENT.IM_CLEAR)
  }

  async getJoinedCommunityList() {
    const groups = await ipcInvoke(IPC_IM_EVENT.IM_GET_JOINED_COMMUNITY_LIST, {})
    const groupList = groups.map(toGroup)
    this.emit(OUT_EVENT.GROUP_LIST_UPDATED, groupList)
    return { error: 0, data: { groupList } }
  }

  async getTopicList({ groupID }: { groupID: string }) {
    const replies = await ipcInvoke(IPC_IM_EVENT.IM_GET_TOPIC_LIST, { groupID })
    const topicList = replies
      .filter(({ errorCode }) => errorCode === 0)
      .map(({ topicInfo }) => toTopic(topicInfo, groupID))
    return { error: 0, data: { successTopicList: topicList, topicList } }
  }

  setMessageRead({ conversationID }: Conversation) {
    return ipcInvoke(IPC_IM_EVENT.IM_SET_MESSAGE_READ, getIDByConversationID(conversationID))
  }

  batchMarkConversationReaded(groupID: string) {
    return ipcInvoke(IPC_IM_EVENT.IM_SET_MESSAGE_BATCH_READ, groupID)
  }

  setTopicActive({ groupID, topicID }: { groupID: string; topicID: string }) {
    return ipcInvoke(IPC_IM_EVENT.IM_SET_TOPIC_ACTIVE, { groupID, topicID })
  }

  /** The host knows which topic is active. */
  setTopicDeactive() {
    return ipcInvoke(IPC_IM_EVENT.IM_SET_TOPIC_DE_ACTIVE)
  }

  findOneMessage(id: string) {
    return this.findMessage([id])
  }

  findMessage(ids: string[]) {
    return ipcInvoke(IPC_IM_EVENT.IM_ON_FIND_MSG, ids)
  }

  async revokeMessage({ ID }: { ID?: string | 0 }) {
    const [found] = await this.findOneMessage(`${ID || ''}`)
    try {
      if (!found) throw new Error('找不到这条消息')
      await ipcInvoke(IPC_IM_EVENT.IM_REVOKE_MSG, found)
      return { error: 0, code: 0, data: found }
    } catch (error) {
      logger.error('IM revokeMessage', error)
      return { error: -1, code: -1, data: error }
    }
  }

  /** The newest messages of the conversation. */
  getMessageList({ conversationID, count }: Conversation) {
    const topicID = getIDByConversationID(conversationID)
    return historyPage(
      ipcInvoke(IPC_IM_EVENT.IM_GET_MESSAGE_LIST, { topicID, count }),
      (messages) => ({ nextReqMessageID: nextSequence(messages, NEWER) }),
    )
  }

  /** The messages from a given one on, towards older ones (0) or newer ones (1). */
  getMessageListHopping(from: Conversation & { direction: number; sequence: number }) {
    const { conversationID, count, direction, sequence } = from
    const request = { topicID: getIDByConversationID(conversationID), count, direction, sequence }
    return historyPage(
      ipcInvoke(IPC_IM_EVENT.IM_GET_MESSAGE_HOPPING_LIST, request),
      (messages) => ({ nextMessageSeq: nextSequence(messages, direction) }),
    )
  }

  /** Answers refusals as well: it fails only for custom data that is no JSON. */
  async sendMessage(message: MessageJsSdk) {
    message.cloudCustomData = handelMessageCtDot(message.cloudCustomData, this.loginInfo?.did)
    const result = await this.#send(message).catch((error): SendResult => {
      logger.error('IM sendMessage', error)
      return toSendFailure(error)
    })
    return { code: 0, data: { message: result } }
  }

  /** Tells the server with the engine's next signs of life. */
  addHeartbeatPayload(type: string, data: object) {
    return ipcInvoke(IPC_IM_EVENT.IM_PCU, { type, data: JSON.stringify(data) })
  }

  /** @offered */
  pingPong(value: unknown) {
    return ipcInvoke(IPC_IM_EVENT.IM_PING_PONG, value)
  }

  protected get factory() {
    if (!IMMiddleware.createMessageModule) throw new Error('Messages need a signed-in user')
    return IMMiddleware.createMessageModule
  }

  async #send(message: MessageJsSdk): Promise<SendResult> {
    // The engine takes only addresses.
    await IMMiddleware.uploadModule.upload(message)
    message.onProgress = undefined
    const answer = await ipcInvoke(IPC_IM_EVENT.IM_SEND_MESSAGE, toSendRequest(message))
    if (!answer?.msg) throw new Error('发送失败')
    return { code: 0, message: this.#toStoredMessage(answer) }
  }

  #toStoredMessage({ msg, customResult }: EngineAnswer) {
    const message = fromTopicMessage({ ...msg, resultData: toText(customResult) })
    message.nick ||= this.loginInfo?.nickname ?? ''
    message.avatar ||= this.loginInfo?.avatar ?? ''
    return message
  }
}
