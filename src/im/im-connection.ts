import { filter, firstValueFrom, forkJoin, map, merge, of, Subject, take, timeout } from 'rxjs'
import type {} from '#bridge/globals'
import { notify } from '../components/ToastHost/notify'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { LatestStream } from '../services/latest-stream'
import { getSingleInstance } from '../services/service-look-up'
import { LoginService } from '../signin/login-service'
import { isSameUser, type MyUserInfo } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { startAppListening } from '../store/app-store'
import { keepTrying } from '../timing/keep-trying'
import { ImAlerts } from './im-alerts'
import { IM, IM_SDK_TYPE } from './im-constants'
import type { IMManager } from './im-manager'
import { ImSignIn } from './im-sign-in'
import { NetworkWatch } from './network-watch'

const SIGN_IN_FAILED = '网络异常，连接聊天服务失败'
/** Keys of the dialogs that offer a way back. */
const KICKED_OUT = 'kickedOut'
const RECONNECT = 'reconnect'
/** The window has other things to do first when it is shown. */
const PAUSE_AFTER_SHOWING = 1000

/** Keeps the user signed in to the chat, and tells him where that isn't possible. */
export class ImConnection extends Service {
  /** Whether the chat can be used. */
  readonly stateIM$ = new LatestStream<0 | 1>()
  /** The user has signed in on another computer. */
  readonly usedElsewhere$ = new Subject<void>()
  readonly signIn: ImSignIn
  readonly #tim: IMManager
  readonly #alerts = new ImAlerts()
  readonly #network = new NetworkWatch((imType) => this.#onBroken(imType))
  /** Who has signed in on another computer and has not come back yet. */
  #kickedOut: MyUserInfo['uid'] | undefined
  /** Since a sign-in has failed, and until one succeeds. */
  #endRetries: (() => void) | undefined

  constructor(tim: IMManager) {
    super()
    this.#tim = tim
    this.signIn = new ImSignIn(
      (params) => tim.login(params),
      (error) => this.#onSignInFailed(error),
    )
    tim.on(IM.EVENT.SDK_READY, () => this.stateIM$.next(1))
    tim.on(IM.EVENT.SDK_NOT_READY, () => this.#onNotReady())
    tim.on(IM.EVENT.KICKED_OUT, ({ data }) => this.#onKickedOut(data as { type?: string }))
    tim.on(IM.EVENT.ERROR, () => this.showAlert('系统错误，请刷新'))
    tim.on(IM.EVENT.NET_STATE_CHANGE, ({ __imType, data }) => {
      const { state } = data as { state?: string }
      this.#network.hear(__imType, state)
      if (state === IM.TYPES.NET_STATE_CONNECTED) this.stateIM$.next(1)
    })
    merge(this.stateIM$, this.signIn.state$).subscribe(() => {
      if (this.signIn.state$.value === 1) this.#stopTrying()
      if (this.#isConnected) this.#alerts.close(RECONNECT)
    })
    startAppListening({
      predicate: (_action, now, before) =>
        now.common.titleBar.isAppVisible && !before.common.titleBar.isAppVisible,
      effect: async (_action, { delay }) => {
        if (!this.#hasKickOut) return
        await delay(PAUSE_AFTER_SHOWING)
        if (this.#hasKickOut) this.#reconnect()
      },
    })
  }

  /** Whoever has signed in elsewhere comes back only when he asks for it. */
  async login(callback?: (timUid: string) => void): Promise<void> {
    if (!this.#hasKickOut) await this.signIn.login(callback)
  }

  /** For a user who leaves. */
  reset(): void {
    this.#stopTrying()
    this.signIn.reset()
    this.stateIM$.forget()
    this.#network.forgive()
    this.#kickedOut = undefined
    this.#alerts.closeAll()
  }

  /** Without a way to reconnect, the main window is hidden afterwards. */
  showAlert(content: string, okText = '我知道了', canReconnect = false): void {
    this.#alerts.show(canReconnect ? RECONNECT : content, {
      content,
      okText,
      onOk: () => canReconnect && this.#reconnect(),
      onClose: () => canReconnect || api.closeWindow(),
    })
  }

  /** False where that takes too long. */
  waitIMReady(milliseconds = 10_000): Promise<boolean> {
    const isOne = filter((state: 0 | 1) => state === 1)
    const both = [this.stateIM$, this.signIn.state$].map((state$) => state$.pipe(isOne, take(1)))
    const isReady$ = forkJoin(both).pipe(map(() => true))
    return firstValueFrom(isReady$.pipe(timeout({ first: milliseconds, with: () => of(false) })))
  }

  /** Who signs in over a user who is in use elsewhere has not been signed out himself. */
  get #hasKickOut(): boolean {
    return this.#kickedOut !== undefined && isSameUser(this.#kickedOut, this.currentUid)
  }

  get #isConnected(): boolean {
    return this.stateIM$.value === 1 && this.signIn.state$.value === 1
  }

  /** Whoever asks for it himself is told when it fails. */
  #reconnect(): Promise<void> {
    this.#stopTrying()
    return this.signIn.login(async () => {
      this.#kickedOut = undefined
      this.#alerts.close(KICKED_OUT)
      await this.#tim.whenReady()
      await this.#network.whenUp(this.#tim.imType)
      notify('success', '连接成功')
    })
  }

  #stopTrying() {
    this.#endRetries?.()
    this.#endRetries = undefined
  }

  #onSignInFailed(error: unknown) {
    if (this.#endRetries) return
    this.#endRetries = keepTrying(() => this.login())
    api.sentryCaptureException({ errorType: SIGN_IN_FAILED, error })
    this.showAlert(SIGN_IN_FAILED, '重新连接', true)
  }

  async #onNotReady() {
    this.stateIM$.next(0)
    if (this.#hasKickOut || !(await this.#isSignedIn())) return
    this.showAlert('你已在其他网页使用频道，聊天服务已断开')
  }

  /** Both clients tell of it, maybe after their user has left. */
  async #onKickedOut({ type }: { type?: string }) {
    if (!(await this.#isSignedIn())) return
    if (type === 'userSigExpired') this.login()
    else if (!this.#hasKickOut) {
      this.#kickedOut = this.currentUid
      // Whoever waits for the chat, or looks what he has missed, does so once its user is back.
      this.stateIM$.next(0)
      getSingleInstance(InteractServices).emit('DESTORY_ALL')
      this.#askToReturn()
      this.usedElsewhere$.next()
    }
  }

  #askToReturn() {
    let hasChosen = false
    const choose = (act: () => unknown) => () => {
      hasChosen = true
      act()
    }
    this.#alerts.show(KICKED_OUT, {
      content: '你已在其他电脑上使用频道，聊天服务已断开。',
      okText: '重新连接',
      cancelText: '关闭频道',
      onOk: choose(() => this.#reconnect()),
      onCancel: choose(() => api.forceQuitApp()),
      // The escape key closes it as well, and there is no other way back.
      onClose: () => hasChosen || this.#askToReturn(),
    })
  }

  /** The native line is no matter while the user is in a channel of the web client. */
  #onBroken(imType: IM_SDK_TYPE): boolean {
    if (imType === IM_SDK_TYPE.zim && this.#tim.imType === IM_SDK_TYPE.tim) return false
    this.stateIM$.next(0)
    this.#isSignedIn().then((isSignedIn) => {
      if (!isSignedIn || this.#isConnected) return
      this.showAlert('网络异常，聊天服务已断开', '重新连接', true)
    })
    return true
  }

  #isSignedIn = () => getSingleInstance(LoginService).check()
}
