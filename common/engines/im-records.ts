/**
 * The records of the IM engine. They cross from the engine to the host and on to the main window's
 * page in one form: 64-bit integers as bigint, byte fields as Uint8Array with UTF-8 text, times in
 * milliseconds. Only JSON that the host writes holds those integers as decimal text.
 */

export const ZVIMElemType = {
  ZVIM_ELEM_TYPE_NONE: 0,
  ZVIM_ELEM_TYPE_TEXT: 1,
  ZVIM_ELEM_TYPE_CUSTOM: 2,
  ZVIM_ELEM_TYPE_IMAGE: 3,
  ZVIM_ELEM_TYPE_SOUND: 4,
  ZVIM_ELEM_TYPE_VIDEO: 5,
  ZVIM_ELEM_TYPE_FILE: 6,
  ZVIM_ELEM_TYPE_LOCATION: 7,
  ZVIM_ELEM_TYPE_FACE: 8,
  ZVIM_ELEM_TYPE_GROUP_TIPS: 9,
  ZVIM_ELEM_TYPE_MERGER: 10,
  ZVIM_ELEM_TYPE_GROUP_SYS_NOTICE: 9999,
} as const

export const ZVIMMessageStatus = {
  ZVIM_MSG_STATUS_BORN: 0,
  ZVIM_MSG_STATUS_SENDING: 1,
  ZVIM_MSG_STATUS_SEND_SUCC: 2,
  ZVIM_MSG_STATUS_SEND_FAIL: 3,
  ZVIM_MSG_STATUS_HAS_DELETED: 4,
  ZVIM_MSG_STATUS_LOCAL_IMPORTED: 5,
  ZVIM_MSG_STATUS_LOCAL_REVOKED: 6,
  ZVIM_MSG_STATUS_PAUSED: 7,
} as const

export const ZVIMMessagePriority = {
  ZVIM_PRIORITY_DEFAULT: 0,
  ZVIM_PRIORITY_HIGH: 1,
  ZVIM_PRIORITY_NORMAL: 2,
  ZVIM_PRIORITY_LOW: 3,
} as const

/** In a mention list, the entry that mentions everybody. */
export const MSG_AT_ALL = '__kImSDK_MesssageAtALL__'
export const MSG_AT_CUSTOM_PREFIX = '__kImSDK_MesssageAtCustom__'
/** In a mention list, the beginning of an entry that mentions the identity group whose id follows. */
export const MSG_AT_IDENTITY_GROUP = `${MSG_AT_CUSTOM_PREFIX}I_`

type ValueOf<Table> = Table[keyof Table]

export interface NativeTextElement {
  elemType: typeof ZVIMElemType.ZVIM_ELEM_TYPE_TEXT
  text: string
}

export interface NativeCustomElement {
  elemType: typeof ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM
  msgType: string
  data?: Uint8Array
  desc: string
  extension?: Uint8Array
}

export interface NativeFaceElement {
  elemType: typeof ZVIMElemType.ZVIM_ELEM_TYPE_FACE
  index: number
  data?: Uint8Array
}

/** One size of a picture. */
export interface NativeImage {
  uuid: string
  type: number
  size: bigint
  width: number
  height: number
  url: string
}

export interface NativeImageElement {
  elemType: typeof ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE
  path: string
  /** Full size, then the reduced sizes; empty until the sender has filled it in. */
  imageList: NativeImage[]
}

export interface NativeVideo {
  videoPath: string
  snapshotPath: string
  videoUUID: string
  videoID: string
  videoSize: bigint
  videoType: string
  /** Seconds. */
  duration: number
  snapshotUUID: string
  snapshotSize: bigint
  snapshotWidth: number
  snapshotHeight: number
  videoUrl: string
  snapshotUrl: string
  videoList: unknown[]
}

export interface NativeVideoElement extends NativeVideo {
  elemType: typeof ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO
}

/** Kinds that this client neither writes nor shows. */
export interface NativeOtherElement {
  elemType:
    | typeof ZVIMElemType.ZVIM_ELEM_TYPE_NONE
    | typeof ZVIMElemType.ZVIM_ELEM_TYPE_SOUND
    | typeof ZVIMElemType.ZVIM_ELEM_TYPE_FILE
    | typeof ZVIMElemType.ZVIM_ELEM_TYPE_LOCATION
    | typeof ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_TIPS
    | typeof ZVIMElemType.ZVIM_ELEM_TYPE_MERGER
}

export type NativeElement =
  | NativeTextElement
  | NativeCustomElement
  | NativeFaceElement
  | NativeImageElement
  | NativeVideoElement
  | NativeOtherElement

export interface NativeIMMessage {
  msgID: string | bigint
  /** Place in its topic, rising from 1. */
  seq: bigint
  random: bigint
  /** The sender's hash id. */
  sender: string
  nickName: string
  faceURL: string
  /** On the server's clock. */
  timestamp: bigint
  /** On the sender's clock. */
  clientTs: bigint
  priority: number
  status: ValueOf<typeof ZVIMMessageStatus>
  /** The topic's id. */
  groupID: string
  /** Hash ids of users, `MSG_AT_ALL`, and identity groups behind `MSG_AT_IDENTITY_GROUP`. */
  groupAtUserList: string[]
  /** JSON text that travels with the message. */
  cloudCustomData?: Uint8Array
  senderCustomInfo?: Uint8Array
  isRevoke?: boolean
  /** 2 marks the record that stays in the place of a revoked message. */
  isPlaceMessage?: number
  elemList: NativeElement[]
}

/** Counters and positions: a 64-bit integer or its decimal text. */
export type EngineCount = bigint | string

export interface NativeAtInfo {
  /** Bits: 1 the user, 2 everybody, 4 an identity group of the user. */
  atType: number
  seq: EngineCount
  /** The mentioned identity groups, as they stand in mention lists. */
  atCustomList: string[]
}

/** One sub-channel with the counters of the signed-in user. */
export interface NativeTopicInfo {
  topicID: string
  topicName: string
  unreadCount: EngineCount
  selfMessageCount: EngineCount
  /** Unread messages that name the user or mention everybody. */
  unreadAtCount: EngineCount
  /** Of these, the ones that name the user. */
  unreadAtMeCount: EngineCount
  /** Unread messages that name the user or an identity group of the user. */
  unReadAtCustomCount: EngineCount
  /** At most one entry: the earliest unread mention. */
  groupAtInfoList: NativeAtInfo[]
  /** The latest message, if there is one. */
  lastMessages: NativeIMMessage[]
  readedSeqId: EngineCount
  lastConversationSeqId: EngineCount
  lastMajorConversationSeqId: EngineCount
}

/** One joined first-level channel. Counts are as the engine gives them. */
export interface NativeGroupInfo {
  groupID: string
  groupType: number
  groupName: string
  notification: string
  introduction: string
  faceURL: string
  allMuted: number
  /** The owner's hash id. */
  owner: string
  memberCount: number | EngineCount
  maxMemberCount: number | EngineCount
  /** 1 means yes. */
  isSupportTopic: number
  selfInfo?: {
    nameCard: string
    joinTime: number | EngineCount
    role: number
    messageRemindType: number
    readedSequence: EngineCount
    excludedUnreadSequenceList: EngineCount[]
  }
  lastMessage?: unknown
  groupCustomField: unknown[]
}

/** A member as the engine tells of one; further fields pass through. */
export interface NativeGroupMember {
  userID: string
  [field: string]: unknown
}

export interface TopicReply {
  /** 0 where the topic could be read. */
  errorCode: number
  topicInfo: NativeTopicInfo
}

export interface SendResult {
  /** The message as the server has stored it. */
  msg: NativeIMMessage
  /** JSON text of the server. */
  customResult?: Uint8Array
}
