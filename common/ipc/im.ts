import type {
  NativeGroupInfo,
  NativeGroupMember,
  NativeIMMessage,
  NativeImage,
  NativeTopicInfo,
  NativeVideo,
  SendResult,
  TopicReply,
  ZVIMElemType,
} from '../engines/im-records'

/** Channels between the IM client in the main window's page and the IM engine in the host. */
export const IPC_IM_EVENT = {
  IM_CREATE: 'IM_CREATE',
  IM_LOGIN: 'IM_LOGIN',
  IM_GET_JOINED_COMMUNITY_LIST: 'IM_GET_JOINED_COMMUNITY_LIST',
  IM_GET_TOPIC_LIST: 'IM_GET_TOPIC_LIST',
  IM_GET_MESSAGE_LIST: 'IM_GET_MESSAGE_LIST',
  IM_GET_MESSAGE_HOPPING_LIST: 'IM_GET_MESSAGE_HOPPING_LIST',
  IM_SEND_MESSAGE: 'IM_SEND_MESSAGE',
  IM_SET_TOPIC_ACTIVE: 'IM_SET_TOPIC_ACTIVE',
  IM_SET_TOPIC_DE_ACTIVE: 'IM_SET_TOPIC_DE_ACTIVE',
  IM_ON_RECIVE_MSSAGE: 'IM_RECIVE_MSSAGE',
  IM_ON_TOPIC_UPDATE: 'IM_ON_TOPIC_UPDATE',
  IM_ON_MODIFY_MSSAGE: 'IM_ON_MODIFY_MSSAGE',
  IM_ON_REVOKE_MSSAGE: 'IM_ON_REVOKE_MSSAGE',
  IM_ON_KICK_OFF: 'IM_ON_KICK_OFF',
  IM_ON_MEMBER_IN: 'IM_ON_MEMBER_IN',
  IM_ON_MEMBER_OUT: 'IM_ON_MEMBER_OUT',
  IM_ON_MEMBER_INVITED: 'IM_ON_MEMBER_INVITED',
  IM_ON_MEMBER_KICK: 'IM_ON_MEMBER_KICK',
  IM_ON_FIND_MSG: 'IM_ON_FIND_MSG',
  IM_ON_FIND_MSG_RESULT: 'IM_ON_FIND_MSG_RESULT',
  IM_ON_FIND_MSG_REJECT: 'IM_ON_FIND_MSG_REJECT',
  IM_REVOKE_MSG: 'IM_REVOKE_MSG',
  IM_SET_MESSAGE_READ: 'IM_SET_MESSAGE_READ',
  IM_SET_MESSAGE_BATCH_READ: 'IM_SET_MESSAGE_BATCH_READ',
  IM_ON_DELETE_TOPIC: 'IM_ON_DELETE_TOPIC',
  IM_ON_CREATED_TOPIC: 'IM_ON_CREATED_TOPIC',
  IM_PING_PONG: 'IM_PING_PONG',
  IM_PCU: 'IM_PCU',
  IM_CLEAR: 'IM_CLEAR',
  IM_NET_STATE_CHANGE: 'IM_NET_STATE_CHANGE',
} as const

/**
 * The host's answer to every IM request. The payload of "rejected" is a JSON text of the error's own
 * fields, with 64-bit integers as decimal text: a failed send gives a `SendFailure`, an error of the
 * host itself an empty record.
 */
export type IMInvokeReply<Value> =
  { type: 'resolved'; payload: Value } | { type: 'rejected'; payload: string }

export interface SendFailure {
  name: 'PCSDK_Error'
  /** The engine's code; missing where the failure isn't the engine's. */
  code?: number
  /** JSON text of the server, or an empty record. */
  data: string | Record<string, never>
  /** The engine's text, a hyphen and the code. */
  message: string
}

/** The page's sign-in record. The host takes only hash id, short token and user id. */
export interface ImLoginInfo {
  userHashId: string
  token: string
  shortToken: string
  did: string
  nickname: string
  avatar: string
  userId: string | number
  jwtToken: string
  clientType: string | number
  /** By which the IM service knows the user, once he is signed in there. */
  timUid?: string
}

export interface ImageInfo extends NativeImage {
  path: string
  /** Full size, then the reduced sizes. */
  imageInfoArray?: NativeImage[]
}

export interface CustomInfo {
  msgType: string
  data: string
  desc: string
  extension: string
}

type Outgoing =
  | {
      type: typeof ZVIMElemType.ZVIM_ELEM_TYPE_TEXT
      payload: { text: string; atUserList?: string[] }
    }
  | {
      type: typeof ZVIMElemType.ZVIM_ELEM_TYPE_FACE
      payload: { index: number; data: string }
    }
  | {
      type: typeof ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE
      payload: { imageInfo: ImageInfo }
    }
  | {
      type: typeof ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO
      payload: { videoInfo: NativeVideo }
    }
  | {
      type: typeof ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM
      payload: { customInfo: CustomInfo }
    }

export type IMSendMessageParams = Outgoing & {
  topicId: string
  /** JSON text that travels with the message. */
  cloudCustomData?: string
} & Partial<SendOptions>

/** Messages of this client go without any of them. */
export interface SendOptions {
  receiver: string
  priority: number
  onlineUserOnly: boolean
  offlinePushInfo: object
}

/** What a page may ask, with what a "resolved" answer holds. */
export interface ImRequests {
  /** Rejected where the engine can't be made; the next `IM_LOGIN` tries again. */
  [IPC_IM_EVENT.IM_CREATE]: (options: { SDKAppID: number; env: number }) => true
  /** Only "succes" means signed in; anything else is a refusal or the engine's error. */
  [IPC_IM_EVENT.IM_LOGIN]: (info: ImLoginInfo) => unknown
  [IPC_IM_EVENT.IM_GET_JOINED_COMMUNITY_LIST]: (empty?: object) => NativeGroupInfo[]
  [IPC_IM_EVENT.IM_GET_TOPIC_LIST]: (group: { groupID: string }) => TopicReply[]
  /** The newest page; nothing where the engine fails. */
  [IPC_IM_EVENT.IM_GET_MESSAGE_LIST]: (request: {
    topicID: string
    count?: number
  }) => NativeIMMessage[] | undefined
  /** The page that starts with the message of this sequence; nothing where the engine fails. */
  [IPC_IM_EVENT.IM_GET_MESSAGE_HOPPING_LIST]: (request: {
    topicID: string
    count?: number
    /** 0 older, 1 newer. */
    direction: number
    /** A whole number in any form. */
    sequence: number | bigint | string
  }) => NativeIMMessage[] | undefined
  [IPC_IM_EVENT.IM_SEND_MESSAGE]: (message: IMSendMessageParams) => SendResult | undefined
  [IPC_IM_EVENT.IM_SET_TOPIC_ACTIVE]: (topic: { groupID: string; topicID: string }) => void
  [IPC_IM_EVENT.IM_SET_TOPIC_DE_ACTIVE]: () => void
  /** Ids as decimal text. */
  [IPC_IM_EVENT.IM_ON_FIND_MSG]: (ids: string[]) => NativeIMMessage[]
  [IPC_IM_EVENT.IM_REVOKE_MSG]: (message: NativeIMMessage) => unknown
  [IPC_IM_EVENT.IM_SET_MESSAGE_READ]: (topicID: string) => void
  [IPC_IM_EVENT.IM_SET_MESSAGE_BATCH_READ]: (groupID: string) => void
  /** `data` is JSON text. */
  [IPC_IM_EVENT.IM_PCU]: (heartbeat: { type: string; data: string }) => void
  [IPC_IM_EVENT.IM_PING_PONG]: (value?: unknown) => unknown
  [IPC_IM_EVENT.IM_CLEAR]: () => void
}

export type ImCalls = {
  [Channel in keyof ImRequests]: (
    ...values: Parameters<ImRequests[Channel]>
  ) => IMInvokeReply<ReturnType<ImRequests[Channel]>>
}

export const MSGTYPES = {
  OnRecvNewMessage: 'OnRecvNewMessage',
  OnAllSystemNotification: 'OnAllSystemNotification',
  OnReceiveRESTCustomData: 'OnReceiveRESTCustomData',
  OnUserSystemNotification: 'OnUserSystemNotification',
} as const

/** Why the IM side has ended a sign-in. */
export const KIDOUTTYPES = {
  userSigExpired: 'userSigExpired',
  multipleAccount: 'multipleAccount',
} as const

/** What arrives while signed in. The custom data of notices is JSON text: {bizType, data}. */
export type ReceivedRecord =
  | (NativeIMMessage & { imReceiveType: typeof MSGTYPES.OnRecvNewMessage })
  | {
      imReceiveType:
        | typeof MSGTYPES.OnUserSystemNotification
        | typeof MSGTYPES.OnAllSystemNotification
      msgType: number
      sender: string
      customData: Uint8Array
    }
  | {
      imReceiveType: typeof MSGTYPES.OnReceiveRESTCustomData
      msgType: number
      groupID: string
      customData: Uint8Array
    }

export type NetState =
  | { state: 'connecting' | 'connected' }
  | { state: 'disconnected'; error_code: number; error_message: string }

export interface ImEvents {
  [IPC_IM_EVENT.IM_ON_RECIVE_MSSAGE]: ReceivedRecord | ReceivedRecord[]
  [IPC_IM_EVENT.IM_ON_MODIFY_MSSAGE]: NativeIMMessage | NativeIMMessage[]
  [IPC_IM_EVENT.IM_ON_REVOKE_MSSAGE]: NativeIMMessage | NativeIMMessage[]
  /** The group's id is the part of the topic's id before `TOPIC_PREFIX`. */
  [IPC_IM_EVENT.IM_ON_TOPIC_UPDATE]: NativeTopicInfo
  [IPC_IM_EVENT.IM_ON_CREATED_TOPIC]: { groupID: string; topicID: string }
  [IPC_IM_EVENT.IM_ON_DELETE_TOPIC]: { groupID: string; topicIDList: string[] }
  [IPC_IM_EVENT.IM_ON_KICK_OFF]: { type: keyof typeof KIDOUTTYPES }
  [IPC_IM_EVENT.IM_NET_STATE_CHANGE]: NetState
  [IPC_IM_EVENT.IM_ON_MEMBER_IN]: { groupID: string; memberList: NativeGroupMember[] }
  [IPC_IM_EVENT.IM_ON_MEMBER_OUT]: { groupID: string; member: NativeGroupMember }
  [IPC_IM_EVENT.IM_ON_MEMBER_INVITED]: MembersMoved
  [IPC_IM_EVENT.IM_ON_MEMBER_KICK]: MembersMoved
}

interface MembersMoved {
  groupID: string
  opUser: NativeGroupMember
  memberList: NativeGroupMember[]
}
