import type { ShowLoginResult } from '#common/ipc/sign-in'
import { logger } from '../logs/logger'
import { broadcast } from '../window-bus/window-broadcast'
import { BaseWindow } from '../windows/base-window'
import { whenDone } from '../windows/outcome'
import { signIn } from './sign-in'

const REFUSED = { error: -1, data: '登录失败，请稍后再试' }

export class LoginWindow extends BaseWindow {
  /** Whether the record has taken the last sign-in that the page reported. */
  #isTaken: Promise<boolean> | undefined

  constructor(parent: BaseWindow) {
    super('subwindow', {
      name: 'loginBox',
      width: 840,
      height: 520,
      parent: parent.window,
      modal: true,
      hideWindowWhenClose: true,
    })
    // A sign-in counts as well when nobody waits for it any more, as after a failed attempt.
    broadcast.on(this.webContents, 'onLoginSuccess', (data) => {
      this.#isTaken = signIn.loginSuccess(data).then(
        () => true,
        (error) => {
          logger.error('[loginBox]', error)
          return false
        },
      )
    })
  }

  async showLogin(): Promise<ShowLoginResult> {
    await this.show({ isReady: true })
    const outcome = await whenDone(this, 'onLoginSuccess', 'onLoginFail', 'onCancel')
    if (outcome?.type === 'onLoginSuccess') {
      if (!(await this.#isTaken)) return { isSuccess: false, isCancel: false, payload: REFUSED }
      // Other pages have no use for the lasting token.
      const { long_token, ...payload } = outcome.payload
      return { isSuccess: true, payload }
    }
    return {
      isSuccess: false,
      isCancel: outcome?.type !== 'onLoginFail',
      payload: outcome?.payload ?? {},
    }
  }

  async showBindPhone(): Promise<boolean> {
    await this.show({ isOnlyBindPhone: true, isReady: true })
    const outcome = await whenDone(this, 'onBindPhoneSuccess', 'onCancel')
    return outcome?.type === 'onBindPhoneSuccess'
  }
}
