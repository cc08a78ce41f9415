/*
 * Receives the engine's message events, logs each message in its printed form, and passes new,
 * revoked and modified ones on to the page.
 */
import type { ImMessageListener } from '#common/engines/im'
import type { NativeIMMessage } from '#common/engines/im-records'
import { IPC_IM_EVENT, MSGTYPES } from '#common/ipc/im'
import { imLog } from '../im-log'
import { getPrintedMsg } from '../printed-message'
import type { SendToPage } from '../send-to-page'
import { logged } from './logged'

export class ZVIMAdvancedMsgListenerImp implements ImMessageListener {
  readonly #send: SendToPage

  constructor(send: SendToPage) {
    this.#send = send
  }

  OnRecvNewMessage(message: NativeIMMessage) {
    const imReceiveType = MSGTYPES.OnRecvNewMessage
    imLog.user.info(`收到新消息-${imReceiveType}-[${message.groupID}]：`, getPrintedMsg(message))
    // A copy, so the engine's object stays as it is while `imReceiveType` joins the fields; the
    // channel carries other kinds of notices too.
    this.#send(IPC_IM_EVENT.IM_ON_RECIVE_MSSAGE, { ...message, imReceiveType })
  }

  /**
   * Nothing is sent from here: the page gets history as the answer to its own list requests.
   */
  OnRecvHistoryMessage(messages: NativeIMMessage[]) {
    // Undefined for an empty batch, which is logged with an empty group and a count of 0.
    const latest = messages.at(-1)
    imLog.user.info(`<-----收到历史消息[${latest?.groupID ?? ''}], [${messages.length}]条`)
    if (latest) imLog.user.info('最新消息, ', getPrintedMsg(latest))
    imLog.user.info('----->结束收到历史消息')
  }

  OnRecvMessageRevoked(message: NativeIMMessage) {
    imLog.user.info('收到撤回消息-OnRecvMessageRevoked：', getPrintedMsg(message))
    this.#send(IPC_IM_EVENT.IM_ON_REVOKE_MSSAGE, message)
  }

  OnRecvMessageModified(message: NativeIMMessage) {
    imLog.user.info('OnRecvMessageModified, ', getPrintedMsg(message))
    this.#send(IPC_IM_EVENT.IM_ON_MODIFY_MSSAGE, message)
  }

  OnRecvC2CReadReceipt = logged('OnRecvC2CReadReceipt, ')
  OnRecvMessageReadReceipts = logged('OnRecvMessageReadReceipts, ')
  OnRecvCustomMessge = logged('OnRecvCustomMessge, ')
}
