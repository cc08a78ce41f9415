import { delay, withTimeout } from 'es-toolkit'
import {
  type EngineFailure,
  type HistoryRequest,
  type ImEngine,
  ZVIMMessageGetType,
} from '#common/engines/im'
import type { NativeGroupInfo, NativeIMMessage, TopicReply } from '#common/engines/im-records'
import { env } from '../config/env'
import { type Deferred, deferred } from '../deferred'
import { imLog } from './im-log'
import { CleanSDK, type EngineOptions, type OpenEngine, openEngine } from './open-engine'
import { getPrintedMsg } from './printed-message'
import { sendMessage } from './send-message'
import type { SendToPage } from './send-to-page'

const DEFAULT_MESSAGE_PAGE_COUNT = 40
const LONGEST_SIGN_OUT_MS = 1000
const LONGEST_COMEBACK_MS = 10_000
const SIGNED_OUT: EngineFailure = { errorCode: -1, errorMsg: '已退出登录' }

interface User {
  userHashId: string
  shortToken: string
  uid: string | number
}

interface Topic {
  groupID: string
  topicID: string
}

/**
 * Drives the one IM engine of the process. Requests before the engine is made, or after the clean-up,
 * give empty lists or nothing.
 */
export class ZVIMPRroxy {
  readonly #manager: ImEngine['ZVIMManager']
  readonly #send: SendToPage
  #options: EngineOptions | undefined
  #engine: OpenEngine | undefined
  /** Who is signed in. */
  #user: User | undefined
  #lastTurn: Promise<unknown> = Promise.resolve()
  #nextSignOut = deferred()
  #currentGroup: Topic | undefined

  constructor({ ZVIMManager }: ImEngine, send: SendToPage) {
    this.#manager = ZVIMManager
    this.#send = send
  }

  /** Has made the engine when it returns: the page signs in without waiting for the answer. */
  create(options: EngineOptions) {
    this.#options = options
    this.#engine ??= openEngine(this.#manager, options, this.#send, () => {
      this.#user = undefined
    })
  }

  /** Answers "succes", the engine's error, or nothing where the engine refuses the user. */
  async login(user: User): Promise<unknown> {
    // The page asks for the engine only once, so that a failed attempt is repeated here.
    if (this.#options) this.create(this.#options)
    const signOut = this.#nextSignOut.promise
    return this.#inTurn(() => this.#signIn(user, signOut))
  }

  /** Signs out, without waiting for a pending sign-in; the engine stays for the next user. */
  clearInnerState(): Promise<void> {
    this.#nextSignOut.resolve(true)
    this.#nextSignOut = deferred()
    return this.#inTurn(() => this.#signOut())
  }

  /** Begins once all earlier sign-ins and sign-outs have ended. */
  #inTurn<Value>(task: () => Promise<Value>): Promise<Value> {
    const outcome = this.#lastTurn.then(task)
    this.#lastTurn = outcome.catch(() => {})
    return outcome
  }

  async #signIn(user: User, signOut: Promise<unknown>): Promise<unknown> {
    const { userHashId, shortToken, uid } = user
    const isStaying = this.#user?.userHashId === userHashId
    const comeback = isStaying ? this.#engine?.connection.comeback : undefined
    // A new token changes nothing for a line that works.
    if (isStaying && !comeback) return 'succes'
    if (this.#user && !isStaying) await this.#signOut()

    imLog.followUser(userHashId, uid)
    imLog.user.info('登录参数', userHashId)
    try {
      const clientType = Number(env.CLIENT_ID)
      const login = this.#engine?.instance.Login(userHashId, shortToken, '', clientType)
      const isAccepted = await Promise.race([
        comeback ? login?.catch((failure) => comebackOr(comeback, failure)) : login,
        signOut.then(() => Promise.reject(SIGNED_OUT)),
      ])
      imLog.user.info('登录结果', isAccepted)
      if (!isAccepted) return undefined
    } catch (error) {
      imLog.user.error('登录错误', error)
      return error
    }
    this.#user = user
    imLog.user.info('登录成功')
    return 'succes'
  }

  async #signOut() {
    if (!this.#engine) return
    await this.#engine.instance.Logout()
    this.#user = undefined
    imLog.user.info('清除sdk内部状态-登出成功')
  }

  /** Gives the engine back before the process ends. */
  async onlyClean() {
    if (!this.#engine) return
    const { instance } = this.#engine
    if (this.#user) {
      imLog.user.info('登出')
      await withTimeout(() => instance.Logout(), LONGEST_SIGN_OUT_MS).catch((error) =>
        imLog.user.error('Logout fail:', error),
      )
    }
    this.#engine = undefined
    CleanSDK(this.#manager, instance)
  }

  async GetJoinedCommunityList(): Promise<NativeGroupInfo[]> {
    const groups = this.#engine?.instance.GetGroupManager()
    if (!groups) {
      imLog.user.info('获取群组管理器失败')
      return []
    }
    imLog.user.info('获取群组消息')
    try {
      return await groups.GetJoinedCommunityList()
    } catch (error) {
      imLog.user.error('GetJoinedCommunityList fail:', error)
      return []
    }
  }

  async getTopicList({ groupID }: { groupID: string }): Promise<TopicReply[]> {
    try {
      const groups = this.#engine?.instance.GetGroupManager()
      return (await groups?.GetTopicInfoList(groupID, [])) ?? []
    } catch (error) {
      imLog.user.error('GetTopicInfoList fail:', error)
      return []
    }
  }

  /** The newest messages of the topic. */
  getMessageList(request: { topicID: string; count?: number }) {
    imLog.user.info('getMessageList', request)
    const { topicID, count = 25 } = request
    const getType = ZVIMMessageGetType.ZVIM_GET_CLOUD_OLDER_MSG
    return this.#getHistory({ getType, count, groupID: topicID }, 'getMessageList')
  }

  /** The messages from a given one on, towards older or newer ones. */
  getMessageListHopping(request: {
    topicID: string
    count?: number
    direction: number
    sequence: bigint
  }) {
    imLog.user.info('getMessageListHopping', request)
    const { topicID, count, direction, sequence } = request
    const page = {
      getType:
        direction === 0
          ? ZVIMMessageGetType.ZVIM_GET_CLOUD_OLDER_MSG
          : ZVIMMessageGetType.ZVIM_GET_CLOUD_NEWER_MSG,
      lastMsgSeq: sequence,
      count: Math.min(count || DEFAULT_MESSAGE_PAGE_COUNT, DEFAULT_MESSAGE_PAGE_COUNT),
      groupID: topicID,
    }
    return this.#getHistory(page, 'getMessageListHopping错误')
  }

  async #getHistory(
    request: HistoryRequest,
    failureText: string,
  ): Promise<NativeIMMessage[] | undefined> {
    try {
      return await this.#engine?.messageMgr.GetHistoryMessageList(request)
    } catch (error) {
      imLog.user.error(failureText, error)
      return undefined
    }
  }

  async findMessages(ids: string[]): Promise<NativeIMMessage[]> {
    imLog.engine.debug('[findMessages-params]', ids)
    try {
      return (await this.#engine?.messageMgr.FindMessages(ids)) ?? []
    } catch (error) {
      imLog.engine.error('[findMessages-rej]', error)
      return []
    }
  }

  async sendMessage(request: unknown) {
    if (this.#engine) return sendMessage(this.#engine.messageMgr, request)
    imLog.user.info('messageMgr为空')
    return undefined
  }

  async revokeMessage(message: NativeIMMessage) {
    imLog.user.info('revokeMessage', getPrintedMsg(message))
    return this.#engine?.messageMgr.RevokeMessage(message)
  }

  async setTopicActive({ groupID, topicID }: Topic) {
    imLog.user.info('setTopicActive', groupID, topicID)
    this.#currentGroup = { groupID, topicID }
    await this.#engine?.messageMgr.ActiveTopic(groupID, topicID)
  }

  async deactiveTopic() {
    if (!this.#currentGroup) return
    const { groupID, topicID } = this.#currentGroup
    imLog.user.info('deactiveTopic', groupID, topicID)
    await this.#engine?.messageMgr.DeactiveTopic(groupID, topicID)
  }

  /** Takes a topic's id, or a group's id for all its topics. */
  async setMessageRead(id: string) {
    await this.#engine?.messageMgr.MarkGroupMessageAsRead(id)
  }

  setHeartbeatData(type: string, data: Uint8Array) {
    this.#engine?.instance.SetHeartbeatData(type, data)
  }
}

/** The engine makes a line that is down again by itself, which a failed attempt may only precede. */
async function comebackOr({ promise }: Deferred<true>, failure: unknown): Promise<true> {
  const limit = delay(LONGEST_COMEBACK_MS).then(() => Promise.reject(failure))
  return Promise.race([promise, limit])
}
