import type { ShowLoginResult } from '#common/ipc/sign-in'
import { logger } from '../logs/logger'
import { broadcast } from '../window-bus/window-broadcast'
import { BaseWindow } from '../windows/base-window'
import { whenDone } from '../windows/outcome'
import { signIn } from './sign-in'

export class LoginWindow extends BaseWindow {
  /** The last sign-in that the page reported, once the record has it. */
  #taken: Promise<void> | undefined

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
      this.#taken = signIn.loginSuccess(data).catch((error) => logger.error('[loginBox]', error))
    })
  }

  async showLogin(): Promise<ShowLoginResult> {
    await this.show({ isReady: true })
    const outcome = await whenDone(this, 'onLoginSuccess', 'onLoginFail', 'onCancel')
    if (outcome?.type === 'onLoginSuccess') {
      await this.#taken
      return { isSuccess: true, payload: outcome.payload }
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
