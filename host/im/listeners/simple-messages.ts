/*
 * Leaves a log line for simple text and custom messages; the page hears of new messages through
 * the advanced listener instead.
 */
import type { ImSimpleMessageListener } from '#common/engines/im'
import { logged } from './logged'

export class ZvImSimpleListenerImp implements ImSimpleMessageListener {
  OnRecvC2CTextMessage = logged('OnRecvC2CTextMessage')
  OnRecvC2CCustomMessage = logged('OnRecvC2CCustomMessage')
  OnRecvGroupTextMessage = logged('OnRecvGroupTextMessage')
  OnRecvGroupCustomMessage = logged('OnRecvGroupCustomMessage')
}
