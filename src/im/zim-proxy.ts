import type { IMMiddleware } from '#bridge/im/im-middleware'
import { LatestLoad } from '../services/latest-load'
import type { TopicPlace } from './im-client'
import { IM, IM_SDK_STATE, IM_SDK_TYPE } from './im-constants'
import { type ClientEvent, type IMLoginParams, IMProxy, type UIEvent } from './im-proxy'

const SDKAppID = 1000

type EventName = (typeof IM.EVENT)[keyof typeof IM.EVENT]

/** The way through the host's native engine. */
export class ZimProxy extends IMProxy {
  readonly imType = IM_SDK_TYPE.zim
  readonly #pcim: IMMiddleware
  readonly #logins = new LatestLoad()
  #hasUser = false
  #isLogined = false

  constructor() {
    super()
    if (!globalThis.pzim) throw new Error('The bridge has no IM client')
    this.#pcim = globalThis.pzim.create({ SDKAppID })
    this.client = this.#pcim
    globalThis.pcim = this.#pcim
    this.#pcim.on(IM.EVENT.NET_STATE_CHANGE, ({ state }) => {
      const isBack = state === IM.TYPES.NET_STATE_CONNECTED && this.#isLogined
      if (isBack && this.stateIM$.value === IM_SDK_STATE.FAILED) this.#pcim.emit(IM.EVENT.SDK_READY)
    })
  }

  on(name: string, listener: (event: ClientEvent) => void) {
    this.#pcim.on(name as EventName, (data: unknown) => listener({ name, data: data ?? {} }))
  }

  async login(params: IMLoginParams): Promise<void> {
    const isWanted = this.#logins.start()
    this.#hasUser = true
    const { userID: userId, userHashID: userHashId, shortToken: token, userSig, ...user } = params
    const answer = await this.#pcim
      .login({ ...user, userId, userHashId, token, shortToken: token })
      .catch((error: unknown) => error)
    if (!isWanted()) return
    const isLogined = answer === 'succes'
    // The engine goes on by itself for a user whom it has signed in once.
    this.#isLogined ||= isLogined
    this.#pcim.emit(isLogined ? IM.EVENT.SDK_READY : IM.EVENT.SDK_NOT_READY)
    if (!isLogined) throw answer ?? new Error('聊天服务拒绝登录')
  }

  async clearSdk() {
    this.#logins.end()
    this.stateIM$.forget()
    if (!this.#hasUser) return
    this.#hasUser = false
    this.#isLogined = false
    await this.#pcim.clearSdk()
  }

  /** Only the engine tells the server where the user is, also in channels of the other way. */
  async hearUIEvent({ type, data }: UIEvent) {
    if (type === IM.UI_EVENT.ENTER_CHANNEL) {
      await this.safeRequest(() => this.#pcim.setTopicActive(data as TopicPlace))
    } else if (type === IM.UI_EVENT.LEAVE_CHANNEL) {
      await this.safeRequest(() => this.#pcim.setTopicDeactive())
    } else if (type === IM.UI_EVENT.ADD_HEARTBEAT) {
      await this.#pcim.addHeartbeatPayload('PCU', data)
    }
  }
}
