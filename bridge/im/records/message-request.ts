import type { MessageElement } from '../elements/message-element'
import type { GroupAtInfo } from './page-message'

/** What the page says of a new message. Times are seconds, but for those that end in "Ts". */
export interface MessageRequest {
  /** The signed-in user, as `senderTinyID` is. */
  currentUser: string
  senderTinyID: string
  ID?: string
  msgId?: string
  to?: string
  topicId?: string
  conversationType?: string | number
  conversationSubType?: string
  /** Missing on a message that the user is writing. */
  sender?: string
  from?: string
  time?: number | string
  serverTs?: number | string
  clientTime?: number
  clientTs?: number | string
  payload?: string | object
  priority?: string | number
  senderNickName?: string
  nick?: string
  senderFaceUrl?: string
  avatar?: string
  atUserList?: string[]
  groupAtInfo?: GroupAtInfo[]
  groupProfile?: {
    nick?: unknown
    avatar?: unknown
    messageFromAccountExtraInformation?: unknown
  }
  cloudCustomData?: string
  resultData?: string
  senderCustomInfo?: string
  sequence?: number | string
  conversationSeqId?: number | string
  clientSequence?: number | string
  random?: number
  isRevoke?: boolean
  isRevoked?: boolean
  isPlaceMessage?: number
  msgFlagBits?: number
  isSystemMessage?: boolean
  protocol?: string
  version?: number
  messageVersion?: number
  _isExcludedFromLastMessage?: boolean
  excludedLastMessage?: boolean
  _isExcludedFromUnreadCount?: boolean
  excludedUnreadCount?: boolean
  _elements?: MessageElement[]
  msgElems?: MessageElement[]
  /** Told how much of an upload is done, from 0 to 1. */
  onProgress?: (done: number) => void
}
