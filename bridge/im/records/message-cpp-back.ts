import { type NativeIMMessage, ZVIMMessageStatus } from '#common/engines/im-records'
import { TYPES } from '#common/im/types'
import { toText } from '#common/im/utf8'
import type { MessageElement } from '../elements/message-element'
import type { MessageType } from '../elements/message-type'
import { decimalText, integerOf, nowInSeconds, secondsOf } from '../engine-values'
import {
  ConversationTypeServer,
  PCS2IM_STATUS,
  PdConversationType,
  PriorityValue,
} from './message-tables'
import { fromNativeElement, type ReceivedElement } from './native-elements'
import { type GroupAtInfo, type MessagePayload, PageMessage } from './page-message'

/** The engine's record. Versions of the engine and the notices name some of its fields otherwise. */
export interface MessageSource extends Partial<NativeIMMessage> {
  ID?: string | bigint
  msgId?: string | bigint
  conversationID?: string
  conversationType?: number | string
  to?: string
  topicId?: string
  from?: string
  currentUser?: string
  nick?: string
  avatar?: string
  nameCard?: string
  friendRemark?: string
  resultData?: string
  needReadReceipt?: boolean
  isSystemMessage?: boolean
  isRevoked?: boolean
  isRead?: boolean
  /** Seconds. */
  clientTime?: number
  isExcludedFromLastMessage?: boolean
  isExcludedFromUnreadCount?: boolean
}

/** A message as the IM engine delivers it, in the form that pages read. */
export class MessageCppBack extends PageMessage {
  ID: string | 0
  type: MessageType | undefined
  payload: MessagePayload | undefined
  conversationID: string
  conversationType: string
  to: string
  from: string
  /** Seconds. */
  time: number
  status: string | number | undefined
  priority: string | undefined
  nick: string
  avatar: string
  nameCard: string
  atUserList: string[]
  /** JSON text that travels with the message. */
  cloudCustomData: string
  /** JSON text that the server answered a send with. */
  resultData: string
  senderCustomInfo: string
  needReadReceipt: boolean | undefined
  friendRemark: string
  isSystemMessage: boolean | undefined
  sequence: number | undefined
  clientSequence: number
  random: string | undefined
  isRevoked: boolean
  isRead: boolean
  groupID: string | undefined
  /** Seconds. */
  clientTime: number
  _isExcludedFromLastMessage: boolean
  _isExcludedFromUnreadCount: boolean
  _elements: MessageElement[] = []
  _groupAtInfoList: GroupAtInfo[] = []
  _relayFlag = false

  constructor(source: MessageSource) {
    super()
    this.ID = decimalText(source.ID || source.msgId || source.msgID) ?? 0
    this.conversationType =
      ConversationTypeServer[source.conversationType ?? ''] || TYPES.CONV_GROUP
    this.to = source.to || source.topicId || source.groupID || ''
    this.conversationID = source.conversationID || this.conversationType + this.to
    this.from = source.sender || source.from || source.currentUser || ''
    this.time = secondsOf(source.timestamp) ?? nowInSeconds()
    this.status = PCS2IM_STATUS[source.status ?? -1] ?? source.status
    this.priority = PriorityValue[source.priority ?? 0]
    this.nick = source.nickName || source.nick || ''
    this.avatar = source.faceURL || source.avatar || ''
    this.nameCard = source.nameCard || source.friendRemark || ''
    this.atUserList = source.groupAtUserList ?? []
    this.cloudCustomData = toText(source.cloudCustomData)
    this.resultData = source.resultData ?? ''
    this.senderCustomInfo = toText(source.senderCustomInfo)
    this.needReadReceipt = source.needReadReceipt
    this.friendRemark = source.friendRemark ?? ''
    this.isSystemMessage = source.isSystemMessage
    this.sequence = integerOf(source.seq)
    this.clientSequence = this.sequence ?? 0
    this.random = decimalText(source.random)
    this.isRevoked =
      source.status === ZVIMMessageStatus.ZVIM_MSG_STATUS_LOCAL_REVOKED ||
      source.isRevoke === true ||
      source.isRevoked === true ||
      source.isPlaceMessage === 2
    this.isRead = source.isRead ?? false
    this.groupID = source.groupID
    this.clientTime = source.clientTime || (secondsOf(source.clientTs) ?? nowInSeconds())
    this._isExcludedFromLastMessage = source.isExcludedFromLastMessage ?? false
    this._isExcludedFromUnreadCount = source.isExcludedFromUnreadCount ?? false
    this.reInitialize(source.sender ?? '')
    this.setElement(source.elemList ?? [])
  }

  /** Appends what pages can show of the engine's elements. */
  setElement(elements: ReceivedElement | ReceivedElement[]) {
    for (const element of [elements].flat()) {
      const shown = fromNativeElement(element)
      if (shown) this._elements.push(shown)
    }
    this.showFirstElement()
  }
}

/** Whatever the engine calls the conversation, a topic's messages belong to a group for pages. */
export function fromTopicMessage(source: MessageSource): MessageCppBack {
  return new MessageCppBack({ ...source, conversationType: PdConversationType.GROUP })
}
