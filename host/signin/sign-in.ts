import { EventEmitter } from 'node:events'
import { session } from 'electron'
import { delay } from 'es-toolkit'
import type { LoginInfo } from '#common/ipc/sign-in'
import { isWindows } from '../config/system'
import { deferred } from '../deferred'
import { sharedConfig } from '../device/shared-config'
import { estimateTimeInServer, getNowTimeInServer } from '../webapi/server-time'
import { userIdentityIdList } from '../windows/identity-groups'
import { loginRecord } from './login-record'
import { endSignIn, renewSignIn } from './passport'
import { dropPassportCookies, storePassportCookies } from './passport-cookies'
import { clearPlatformCache } from './platform-cache'
import { toLoginFields } from './sign-in-data'

const CHECK_INTERVAL = 60_000
/** Seconds before its end at which a short token is renewed: two checks, so that none comes too late. */
const SPARE_TIME = 120
/** A slow passport holds up nobody for longer than this after it was asked; its answer still counts. */
const PATIENCE = 10_000
/** The same for a start with a token that still holds. */
const PATIENCE_AT_START = 1000
/** So long nobody waits for a passport that has kept others waiting and then gave no answer. */
const DISTRUST = 60_000

/** Keeps the user signed in, from start to start, until they sign out or the passport refuses. */
export class SignIn extends EventEmitter<{ autoLoginByPCClient: [] }> {
  readonly #ready = deferred()
  #refreshing: Promise<LoginInfo> | undefined
  #askedAt = Number.NEGATIVE_INFINITY
  #distrustedUntil = Number.NEGATIVE_INFINITY
  #renewedAt = Number.NEGATIVE_INFINITY
  #needAutoLoginByPCClient = false

  constructor() {
    super()
    loginRecord.on('change', ({ token }) => {
      if (token) this.#needAutoLoginByPCClient = false
      else dropPassportCookies(session.defaultSession)
    })
    loginRecord.on('userChange', ({ token }) => {
      userIdentityIdList.clear()
      if (token) clearPlatformCache()
    })
  }

  async start() {
    const { token, expire_in } = await loginRecord.read()
    if (token) await this.#refreshSoon(hasEnded(expire_in) ? PATIENCE : PATIENCE_AT_START)
    await this.#checkPCClient()
    this.#ready.resolve(true)
    sharedConfig.on('onConfigChange', async () => {
      await this.#checkPCClient()
      if (this.#needAutoLoginByPCClient) this.emit('autoLoginByPCClient')
    })
    setInterval(async () => {
      if (await this.#isTokenExpiring()) await this.refreshToken()
    }, CHECK_INTERVAL)
  }

  async waitLoginDataReady() {
    await this.#ready.promise
    return { needAutoLoginByPCClient: this.#needAutoLoginByPCClient }
  }

  /** @offered */
  async hasLogin(): Promise<boolean> {
    return Boolean((await loginRecord.read()).token)
  }

  async getLoginInfo(): Promise<LoginInfo> {
    await this.#ready.promise
    return loginRecord.read()
  }

  /**
   * For a call that is about to leave. After a long sleep the short token may have ended before the
   * next check, and the call would only open the sign-in window.
   */
  async getTokens(): Promise<LoginInfo> {
    const { expire_in } = await this.getLoginInfo()
    // Where somebody has changed the clock, even new tokens seem to have ended.
    const isNew = performance.now() - this.#renewedAt < CHECK_INTERVAL
    if (!isNew && hasEnded(expire_in)) await this.#refreshSoon(PATIENCE)
    return loginRecord.read()
  }

  /** Whoever asks while a refresh is on its way gets its record. */
  refreshToken(): Promise<LoginInfo> {
    if (!this.#refreshing) {
      this.#askedAt = performance.now()
      this.#refreshing = this.#refresh().finally(() => {
        this.#refreshing = undefined
      })
    }
    return this.#refreshing
  }

  async loginSuccess(data: unknown) {
    const fields = toLoginFields(data)
    if (!fields) throw new Error('The sign-in data names no user')
    // A token that is missing must not stay that of the last user.
    await loginRecord.update((info) => ({ ...info, jwt_token: '', long_token: '', ...fields }))
  }

  /** The user is signed out here at once, whatever comes of telling the passport. */
  async logout(): Promise<LoginInfo> {
    const info = await loginRecord.read()
    const [signedOut, ends] = await Promise.all([loginRecord.update(() => ({})), endSignIn(info)])
    // An earlier version noted no cookies. Whoever has signed in meanwhile keeps his.
    if (!(await loginRecord.read()).token) await storePassportCookies(session.defaultSession, ends)
    return signedOut
  }

  async #refreshSoon(patience: number) {
    const refreshed = this.refreshToken()
    const now = performance.now()
    if (now < this.#distrustedUntil) return
    await Promise.race([refreshed, delay(this.#askedAt + patience - now)])
  }

  async #refresh(): Promise<LoginInfo> {
    const { long_token } = await loginRecord.read()
    if (!long_token) return loginRecord.read()
    const renewed = await renewSignIn(long_token)
    if (!renewed) {
      const now = performance.now()
      if (now - this.#askedAt > PATIENCE_AT_START) this.#distrustedUntil = now + DISTRUST
      return loginRecord.read()
    }
    this.#renewedAt = performance.now()
    return loginRecord.update((info) => {
      // Somebody signed in or out meanwhile.
      if (info.long_token !== long_token) return info
      return renewed === 'refused' ? {} : { ...info, ...renewed }
    })
  }

  async #isTokenExpiring() {
    const { long_token, expire_in } = await loginRecord.read()
    if (!long_token) return false
    return (Number(expire_in) || 0) - (await getNowTimeInServer()) < SPARE_TIME
  }

  async #checkPCClient() {
    const { token } = await loginRecord.read()
    this.#needAutoLoginByPCClient = isWindows() && sharedConfig.isOpenedByPCClient && !token
  }
}

const hasEnded = (expireIn?: number) => Number(expireIn) < estimateTimeInServer()

export const signIn = new SignIn()
