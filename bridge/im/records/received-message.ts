import { ZVIMElemType } from '#common/engines/im-records'
import { TYPES } from '#common/im/types'
import { toText } from '#common/im/utf8'
import { MSGTYPES, type ReceivedRecord } from '#common/ipc/im'
import { fromTopicMessage, MessageCppBack } from './message-cpp-back'
import { PdConversationType } from './message-tables'

/** A notice whose content is the platform's own. */
const CUSTOM_NOTICE = 255

/** One message, or none for a kind that pages don't know. */
export function toReceivedMessages(record: ReceivedRecord): MessageCppBack[] {
  switch (record.imReceiveType) {
    case MSGTYPES.OnRecvNewMessage:
      return [fromTopicMessage(record)]
    case MSGTYPES.OnReceiveRESTCustomData:
    case MSGTYPES.OnAllSystemNotification:
      return [groupNotice(toText(record.customData))]
    case MSGTYPES.OnUserSystemNotification:
      return [userNotice(toText(record.customData))]
    default:
      return []
  }
}

function groupNotice(userDefinedField: string): MessageCppBack {
  const notice = new MessageCppBack({
    conversationID: 'admin',
    conversationType: TYPES.CONV_SYSTEM,
    isSystemMessage: true,
  })
  notice.setElement({
    elemType: ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_SYS_NOTICE,
    operationType: CUSTOM_NOTICE,
    operatorID: 'admin',
    userDefinedField,
  })
  return notice
}

function userNotice(text: string): MessageCppBack {
  const notice = new MessageCppBack({
    conversationID: 'C2CSYSTEM_1017',
    conversationType: PdConversationType.C2C,
  })
  notice.payload = { text }
  return notice
}
