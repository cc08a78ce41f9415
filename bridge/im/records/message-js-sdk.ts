import { randomInt } from 'es-toolkit/math'
import { isPlainObject } from 'es-toolkit/predicate'
import { MSG_AT_ALL } from '#common/engines/im-records'
import { TYPES } from '#common/im/types'
import { type GroupTip, shownMember } from '../elements/group-tip-element'
import type { MessageElement } from '../elements/message-element'
import { MessageType } from '../elements/message-type'
import { integerOf, nowInSeconds, secondsOf } from '../engine-values'
import { type ElementRecord, fromElementRecord } from './content-elements'
import type { MessageRequest } from './message-request'
import { ConversationTypeServer, priorityOf } from './message-tables'
import { type GroupAtInfo, type MessagePayload, PageMessage } from './page-message'

const SYSTEM_TINY_ID = '144115198244471703'

/** A message on its way out. It changes in place while its picture or video is uploaded. */
export class MessageJsSdk extends PageMessage {
  ID: string
  type: MessageType | undefined
  payload: MessagePayload | undefined
  conversationID = ''
  conversationType: string
  conversationSubType: string | undefined
  to: string
  from: string
  /** Seconds. */
  time: number
  status = ''
  isRevoked: boolean
  priority: string
  nick: string
  avatar: string
  nameCard = ''
  atUserList: string[]
  /** JSON text that travels with the message. */
  cloudCustomData: string
  resultData: string
  senderCustomInfo: string
  isDeleted = false
  isModified = false
  needReadReceipt = false
  sequence: number
  clientSequence: number
  random: number
  isPlaceMessage: number
  isSystemMessage: boolean
  protocol: string
  isResend = false
  isRead = false
  /** Seconds. */
  clientTime: number
  senderTinyID: string
  readReceiptInfo: undefined
  version: number
  isPeerRead = false
  _onlineOnlyFlag = false
  _isExcludedFromLastMessage: boolean
  _elements: MessageElement[]
  _groupAtInfoList: GroupAtInfo[] = []
  _relayFlag = false
  _isExcludedFromUnreadCount: boolean
  /** Told how much of an upload is done, from 0 to 1. */
  onProgress: ((done: number) => void) | undefined

  constructor(request: MessageRequest) {
    super()
    this.ID = request.ID || request.msgId || ''
    this.conversationType = ConversationTypeServer[request.conversationType ?? ''] || TYPES.CONV_C2C
    this.conversationSubType = request.conversationSubType
    this.to = request.to || request.topicId || ''
    this.from = request.sender || request.from || ''
    this.time = integerOf(request.time) || (secondsOf(request.serverTs) ?? nowInSeconds())
    this.isRevoked =
      request.isRevoke === true ||
      request.isRevoked === true ||
      request.isPlaceMessage === 2 ||
      request.msgFlagBits === 8
    this.priority = priorityOf(request.priority)
    this.nick = request.senderNickName || request.nick || ''
    this.avatar = request.senderFaceUrl || request.avatar || ''
    this.atUserList = [...(request.atUserList ?? [])]
    this.cloudCustomData = request.cloudCustomData ?? ''
    this.resultData = request.resultData ?? ''
    this.senderCustomInfo = request.senderCustomInfo ?? ''
    this.sequence = integerOf(request.sequence) ?? integerOf(request.conversationSeqId) ?? 0
    this.clientSequence = integerOf(request.clientSequence) ?? integerOf(request.sequence) ?? 0
    this.random = request.random ?? randomInt(100_000_000)
    this.isPlaceMessage = request.isPlaceMessage ?? 0
    this.isSystemMessage = Boolean(request.isSystemMessage)
    this.protocol = request.protocol || 'JSON'
    this.clientTime = request.clientTime || (secondsOf(request.clientTs) ?? nowInSeconds())
    this.senderTinyID = request.senderTinyID
    this.version = request.version || request.messageVersion || 0
    this._isExcludedFromLastMessage =
      request._isExcludedFromLastMessage ?? request.excludedLastMessage ?? false
    this._elements = request._elements ?? request.msgElems ?? []
    this._isExcludedFromUnreadCount =
      request._isExcludedFromUnreadCount ?? request.excludedUnreadCount ?? false
    this.onProgress = request.onProgress
    this.reInitialize(request.currentUser)
    this.#takeProfile(request.groupProfile)
    this.#takeMentions(request)
    this.showFirstElement()
  }

  /** Settles sender, number, conversation and id for the user who writes. */
  override reInitialize(userID: string) {
    this.status = this.from ? 'success' : 'unSend'
    this.from ||= userID
    super.reInitialize(userID)
    this.conversationID = this.#conversationOf(userID)
    if (this.from === TYPES.CONV_SYSTEM) this.senderTinyID = SYSTEM_TINY_ID
    this.ID ||= `${this.senderTinyID}_${this.clientTime}_${this.random}`
  }

  /** An element replaces the list; elements as plain data are appended to it. */
  setElement(value: MessageElement | ElementRecord | ElementRecord[]) {
    if (this.isElement(value)) this._elements = [value]
    else for (const record of [value].flat()) this.#append(record)
    this.showFirstElement()
  }

  /** @offered */
  clearElement() {
    this._elements = []
  }

  /** @offered */
  isSendable() {
    return this._elements[0]?.sendable() ?? false
  }

  #append(record: ElementRecord) {
    if (!record.type || !record.content) return
    const element = fromElementRecord(record)
    if (!element) return
    if (record.type === MessageType.GroupTip) {
      this.setNickAndAvatar(shownMember(record.content as GroupTip) ?? {})
    }
    this._elements.push(element)
  }

  #conversationOf(userID: string) {
    switch (this.conversationType) {
      case TYPES.CONV_SYSTEM:
        return TYPES.CONV_SYSTEM
      case TYPES.CONV_C2C:
        return TYPES.CONV_C2C + (this.from === userID ? this.to : this.from)
      default:
        return this.conversationType + this.to
    }
  }

  #takeProfile(profile: MessageRequest['groupProfile']) {
    if (!profile) return
    this.setNickAndAvatar(profile)
    const extra = profile.messageFromAccountExtraInformation
    if (isPlainObject(extra)) this.setNameCard(extra.nameCard)
  }

  #takeMentions({ payload, groupAtInfo = [] }: MessageRequest) {
    for (const user of mentionedIn(payload)) {
      this._groupAtInfoList.push(
        user === MSG_AT_ALL ? { groupAtAllFlag: 1 } : { groupAtAllFlag: 0, groupAtUserID: user },
      )
      this.atUserList.push(user)
    }
    for (const mention of groupAtInfo) {
      this.atUserList.push(mention.groupAtAllFlag === 1 ? MSG_AT_ALL : mention.groupAtUserID)
    }
  }
}

function mentionedIn(payload: MessageRequest['payload']): string[] {
  const hasList = typeof payload === 'object' && 'atUserList' in payload
  return hasList && Array.isArray(payload.atUserList) ? payload.atUserList : []
}
