import type { ImSimpleMessageListener } from '#common/engines/im'
import { toText } from '#common/im/utf8'
import { imLog } from '../im-log'
import { logged } from './logged'

export class ZvImSimpleListenerImp implements ImSimpleMessageListener {
  OnRecvC2CTextMessage = logged('OnRecvC2CTextMessage')
  OnRecvGroupTextMessage = logged('OnRecvGroupTextMessage')

  OnRecvC2CCustomMessage(messageId: string, sender: string, customData: Uint8Array) {
    imLog.user.info('OnRecvC2CCustomMessage', messageId, sender, toText(customData))
  }

  OnRecvGroupCustomMessage(
    messageId: string,
    groupID: string,
    sender: string,
    customData: Uint8Array,
  ) {
    imLog.user.info('OnRecvGroupCustomMessage', messageId, groupID, sender, toText(customData))
  }
}
