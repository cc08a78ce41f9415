import type { PageLoginInfo } from '#common/ipc/sign-in'
import { appNavigate } from '../services/navigation'
import { sleep } from '../timing/sleep'
import { loginCaptcha2, loginCheckV3, loginErrorExecute } from './account-requests'
import { myUserInfoSlice } from './my-user-info'
import { Service } from './service-base'

/** Whoever signs out doesn't wait longer for what he has begun. */
const LAST_MOMENT = 1000

/** The page's way to the sign-in that the host holds. */
export class LoginService extends Service {
  readonly #begun = new Set<Promise<unknown>>()

  /**
   * What the sign-in forms ask of the passport.
   * @offered
   */
  loginCheckV3 = loginCheckV3
  /** @offered */
  loginCaptcha2 = loginCaptcha2
  /** @offered */
  loginErrorExecute = loginErrorExecute

  getLoginInfo(): Promise<PageLoginInfo> {
    return api.getLoginInfo()
  }

  async getTokenAsync(): Promise<string> {
    return (await this.getLoginInfo()).token
  }

  async check(): Promise<boolean> {
    return Boolean(await this.getTokenAsync())
  }

  /** Whether the user has signed in by the time the sign-in window answers. */
  async showLogin(): Promise<boolean> {
    const { isSuccess, payload } = await login.showLogin()
    if (!isSuccess) return false
    const record = await this.getLoginInfo()
    this.dispatch(myUserInfoSlice.actions.updateLoginState({ ...record, isInit: false }))
    return Boolean((payload as { short_token?: unknown } | undefined)?.short_token)
  }

  /** What needs the user to stay signed in until it is done, such as his last message. */
  finishBeforeLogout(task: Promise<unknown>): void {
    const end = () => this.#begun.delete(task)
    this.#begun.add(task)
    task.then(end, end)
  }

  async logout(): Promise<void> {
    if (this.#begun.size > 0) {
      await Promise.race([Promise.allSettled(this.#begun), sleep(LAST_MOMENT)])
    }
    this.dispatch(myUserInfoSlice.actions.logout())
    appNavigate('/channel/discover')
    try {
      await login.logout()
    } catch (error) {
      // The host has forgotten the user before it tells the passport.
      console.warn('The passport was not told of the sign-out', error)
    }
  }

  /** @offered */
  getDeviceId(): Promise<string> {
    return api.getDeviceId()
  }
}
