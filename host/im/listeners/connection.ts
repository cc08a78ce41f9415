/*
 * Turns the engine's connection and account events into messages for the page, and holds the state
 * by which the driver knows whether the line is down. A failed connection creates `comeback`, a
 * successful one completes and drops it. Being kicked off and an expired signature both go through
 * `#signOut`, which informs the driver and then the page.
 */
import type { ImConnectionListener } from '#common/engines/im'
import { IPC_IM_EVENT, KIDOUTTYPES, MSGTYPES } from '#common/ipc/im'
import { type Deferred, deferred } from '../../deferred'
import { imLog } from '../im-log'
import type { SendToPage } from '../send-to-page'
import { logged } from './logged'

export class DuViZODCallback implements ImConnectionListener {
  /** Only while the line is down: completes when it is back. */
  comeback: Deferred<true> | undefined
  readonly #send: SendToPage
  readonly #onSignedOut: () => void

  constructor(send: SendToPage, onSignedOut: () => void) {
    this.#send = send
    this.#onSignedOut = onSignedOut
  }

  OnConnecting() {
    imLog.engine.info('连接中')
    this.#send(IPC_IM_EVENT.IM_NET_STATE_CHANGE, { state: 'connecting' })
  }

  OnConnectSuccess() {
    imLog.engine.info('连接成功')
    // Completed before it is dropped: a sign-in waiting on it ends well, and the next one finds
    // none and takes the line as working.
    this.comeback?.resolve(true)
    this.comeback = undefined
    this.#send(IPC_IM_EVENT.IM_NET_STATE_CHANGE, { state: 'connected' })
  }

  OnConnectFailed(error_code: number, error_message: string) {
    imLog.engine.info('连接失败', error_code, error_message)
    // Further failures keep the same promise, so a sign-in that waits since the first one is still
    // released by the next success.
    this.comeback ??= deferred()
    this.#send(IPC_IM_EVENT.IM_NET_STATE_CHANGE, {
      state: 'disconnected',
      error_code,
      error_message,
    })
  }

  OnKickedOffline() {
    imLog.user.info('被登出')
    this.#signOut(KIDOUTTYPES.multipleAccount)
  }

  OnUserSigExpired() {
    imLog.user.info('SigExpired')
    this.#signOut(KIDOUTTYPES.userSigExpired)
  }

  OnUserSystemNotification(msgType: number, sender: string, customData: Uint8Array) {
    this.#takeNotice(MSGTYPES.OnUserSystemNotification, msgType, sender, customData)
  }

  OnAllSystemNotification(msgType: number, sender: string, customData: Uint8Array) {
    this.#takeNotice(MSGTYPES.OnAllSystemNotification, msgType, sender, customData)
  }

  OnSelfInfoUpdated = logged('OnSelfInfoUpdated')
  OnUserStatusChanged = logged('OnUserStatusChanged')
  OnUserInfoUpdated = logged('OnUserInfoUpdated')

  /** The page may sign in again as soon as it hears of it. */
  #signOut(type: keyof typeof KIDOUTTYPES) {
    // Has to come before the send: while the driver still holds the user, it may answer his next
    // sign-in with "succes" without asking the engine.
    this.#onSignedOut()
    this.#send(IPC_IM_EVENT.IM_ON_KICK_OFF, { type })
  }

  #takeNotice(
    imReceiveType: 'OnUserSystemNotification' | 'OnAllSystemNotification',
    msgType: number,
    sender: string,
    customData: Uint8Array,
  ) {
    imLog.user.info(`收到新消息-${imReceiveType}-[${msgType}]：`, sender, customData)
    this.#send(IPC_IM_EVENT.IM_ON_RECIVE_MSSAGE, { msgType, sender, customData, imReceiveType })
  }
}
