import type {} from '#bridge/globals'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { defaultLogger } from '../log/page-log'
import { LatestStream } from '../services/latest-stream'
import { isSameUser, myUserInfoSlice, selectLoginUser } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { keepTrying } from '../timing/keep-trying'
import { userHttp } from '../webapi/http'
import { patience } from '../webapi/patience'
import { answerIn } from '../webapi/replies'
import type { IMLoginParams } from './im-proxy'

interface Signature {
  /** By which the IM service knows the user. */
  uid?: string
  sig: string
  nickname?: string
  icon?: string
}

const UNKNOWN_FAILURE = '查询登陆信息出错'
const askForSignature = () =>
  userHttp.get<Signature>('/japi/channel/pc/user/bjSign', { options: patience })

type Callback = (timUid: string) => void

/** Signs the page's user in to the chat. Whatever happens meanwhile, the newest token wins. */
export class ImSignIn extends Service {
  /** 0 while a sign-in runs, 1 after one that succeeded. */
  readonly state$ = new LatestStream<0 | 1>()
  #running: Promise<void> | undefined
  #callbacks: Callback[] = []
  /** What went wrong is told once, though others go on trying. */
  readonly #told = new Set<string>()
  #endWaiting = () => {}

  constructor(
    private readonly enter: (params: IMLoginParams) => Promise<void>,
    private readonly onFailed: (error: unknown) => void,
  ) {
    super()
  }

  /** Joins a sign-in that runs. The callbacks hear only of success. */
  login(callback?: Callback): Promise<void> {
    if (callback) {
      this.#callbacks.push(callback)
      this.#told.clear()
    }
    this.#endWaiting()
    this.#running ??= this.#run().finally(() => {
      this.#running = undefined
    })
    return this.#running
  }

  /** For a user who leaves. */
  reset(): void {
    this.#callbacks = []
    this.#told.clear()
    this.#endWaiting()
    this.state$.forget()
  }

  get #token(): string {
    return selectLoginUser(this.getState()).token
  }

  async #run() {
    let token: string
    let timUid: string | undefined
    do {
      token = this.#token
      if (!token) return
      this.state$.next(0)
      timUid = await this.#signIn(() => token === this.#token)
    } while (token !== this.#token)
    const callbacks = this.#callbacks.splice(0)
    if (timUid === undefined) return
    this.dispatch(myUserInfoSlice.actions.updateTimUid(timUid))
    this.state$.next(1)
    this.#told.clear()
    for (const callback of callbacks) callback(timUid)
  }

  /** The user's id in the chat, or nothing where he isn't signed in there. */
  async #signIn(isWanted: () => boolean): Promise<string | undefined> {
    const reply = await this.#getSignature(isWanted)
    if (!reply || !isWanted()) return undefined
    if (reply.error !== 0 || !reply.data) {
      this.#tell(reply.msg)
      defaultLogger.error('登录TIM失败', reply.error)
      return undefined
    }
    const { uid = '', sig, nickname = '', icon = '' } = reply.data
    this.dispatch(
      myUserInfoSlice.actions.updateUserInfo({
        nickname,
        avatar: icon,
        zervaName: nickname,
      }),
    )
    const record = await login.getLoginInfo()
    if (!isWanted() || !isSameUser(record.uid, this.currentUid)) return undefined
    const params = {
      userID: String(record.uid),
      userSig: sig,
      userHashID: uid,
      nickname,
      avatar: icon,
      did: record.did ?? '',
      shortToken: record.token,
      jwtToken: record.jwt_token,
      clientType: String(record.client_type ?? ''),
    }
    try {
      await this.enter(params)
      return uid
    } catch (error) {
      if (isWanted()) this.onFailed(error)
      return undefined
    }
  }

  #tell(reason: string) {
    const text = reason || UNKNOWN_FAILURE
    if (!this.#told.has(text)) notify('info', text)
    this.#told.add(text)
  }

  /** Waits for an answer as long as it takes, and says that there is none yet. */
  async #getSignature(isWanted: () => boolean): Promise<ApiEnvelope<Signature> | undefined> {
    while (true) {
      let reason = ''
      try {
        const reply = await askForSignature()
        if (answerIn(reply)) return reply
        reason = reply.msg
        defaultLogger.error('登录TIM失败', reply.error)
      } catch (error) {
        defaultLogger.error('登录TIM失败', error)
      }
      if (!isWanted()) return undefined
      this.#tell(reason)
      const reply = await this.#retry()
      if (reply || !isWanted()) return reply
    }
  }

  /** Gives nothing where somebody asks for a sign-in meanwhile, or the user leaves. */
  #retry(): Promise<ApiEnvelope<Signature> | undefined> {
    return new Promise((resolve) => {
      const end = (reply?: ApiEnvelope<Signature>) => {
        endRetries()
        resolve(reply)
      }
      const endRetries = keepTrying(() =>
        askForSignature().then(
          (reply) => answerIn(reply) && end(reply),
          () => {},
        ),
      )
      this.#endWaiting = end
    })
  }
}
