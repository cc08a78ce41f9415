import type { PageLoginInfo } from '#common/ipc/sign-in'
import { appNavigate } from '../services/navigation'
import { Service } from '../services/service-base'
import { loginCaptcha2, loginCheckV3, loginErrorExecute } from './account-requests'
import { myUserInfoSlice } from './my-user-info'

/** The page's way to the sign-in that the host holds. */
export class LoginService extends Service {
  /** What the sign-in forms ask of the passport. */
  loginCheckV3 = loginCheckV3
  loginCaptcha2 = loginCaptcha2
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

  async logout(): Promise<void> {
    this.dispatch(myUserInfoSlice.actions.logout())
    appNavigate('/channel/discover')
    try {
      await login.logout()
    } catch (error) {
      // The host has forgotten the user before it tells the passport.
      console.warn('The passport was not told of the sign-out', error)
    }
  }

  getDeviceId(): Promise<string> {
    return api.getDeviceId()
  }
}
