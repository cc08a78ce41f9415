import type {
  NativeGroupInfo,
  NativeGroupMember,
  NativeIMMessage,
  NativeTopicInfo,
  SendResult,
  TopicReply,
} from './im-records'

/**
 * The closed IM engine, as far as the host drives it. Where a call gives a promise, a failure of the
 * engine rejects it with an `EngineFailure`. The engine calls listeners and plug-in on the main loop.
 */
export interface ImEngine {
  ZVIMManager: {
    /** Once in a process, before everything else. */
    InitSDK(options: InitOptions): void
    CreateInstance(sdkAppID: number, plugin: ImPlugin): ImInstance | undefined
    DestroyInstance(instance: ImInstance): void
    UninitSDK(): void
  }
}

export interface InitOptions {
  /** Folder of the engine's database. */
  initPath: string
  env: number
  deviceId: string
  logLevel: number
  /** Folder of the engine's logs. */
  logPath: string
}

export const ZvSdkImLogLevel = {
  ZVIM_LOG_DEBUG: 3,
  ZVIM_LOG_INFO: 4,
  ZVIM_LOG_WARN: 5,
  ZVIM_LOG_ERROR: 6,
} as const

export interface EngineFailure {
  errorCode: number
  errorMsg: string
  /** JSON text of the server. */
  customResult?: Uint8Array
}

export interface ImInstance {
  GetMessageManager(): ImMessageManager | undefined
  GetGroupManager(): ImGroupManager | undefined
  AddSDKListener(listener: ImConnectionListener): void
  AddSimpleMsgListener(listener: ImSimpleMessageListener): void
  AddGroupListener(listener: ImGroupListener): void
  /** False where the engine refuses the user. */
  Login(
    userHashId: string,
    shortToken: string,
    jwtToken: string,
    clientType: number,
  ): Promise<boolean>
  Logout(): Promise<void>
  /** Data that the server gets with the connection's next signs of life. */
  SetHeartbeatData(type: string, data: Uint8Array): void
}

export interface ImGroupManager {
  GetJoinedCommunityList(): Promise<NativeGroupInfo[]>
  /** An empty list of topics asks for all of the group. */
  GetTopicInfoList(groupID: string, topicIDs: string[]): Promise<TopicReply[]>
}

export const ZVIMMessageGetType = {
  ZVIM_GET_CLOUD_OLDER_MSG: 1,
  ZVIM_GET_CLOUD_NEWER_MSG: 2,
  ZVIM_GET_LOCAL_OLDER_MSG: 3,
  ZVIM_GET_LOCAL_NEWER_MSG: 4,
  ZVIM_GET_CLOUD_OLDER_MSG_FORCE: 5,
  ZVIM_GET_CLOUD_NEWER_MSG_FORCE: 6,
} as const

export interface HistoryRequest {
  getType: 1 | 2
  /** The page starts with this message, in both directions; without one it is the newest page. */
  lastMsgSeq?: bigint
  count: number
  /** The topic's id. */
  groupID: string
}

/** Through which the engine hands back the id of a message while that is being sent. */
export interface ReturnedMessageId {
  retVal: string
}

export interface ImMessage {
  ToNormalIMMessage(): NativeIMMessage
  /** Replaces the content by that of the record. */
  UpdateMessage(record: NativeIMMessage): void
}

export interface ImMessageManager {
  AddAdvancedMsgListener(listener: ImMessageListener): void
  GetHistoryMessageList(request: HistoryRequest): Promise<NativeIMMessage[]>
  /** Ids as decimal text. */
  FindMessages(ids: string[]): Promise<NativeIMMessage[]>
  RevokeMessage(message: NativeIMMessage): Promise<unknown>
  ActiveTopic(groupID: string, topicID: string): Promise<void>
  DeactiveTopic(groupID: string, topicID: string): Promise<void>
  /** Takes a topic's id, or a group's id for all its topics. */
  MarkGroupMessageAsRead(id: string): Promise<void>

  CreateTextMessage(text: string): ImMessage
  CreateTextAtMessage(text: string, atUserList: string[]): ImMessage
  CreateFaceMessage(index: number, data: Uint8Array): ImMessage
  CreateImageMessage(path: string): ImMessage
  CreateVideoMessage(path: string, type: string, duration: number, snapshotPath: string): ImMessage
  CreateCustomMessageFull(
    type: string,
    data: Uint8Array | undefined,
    description: string,
    extension: Uint8Array | undefined,
  ): ImMessage
  /** Announces a picture or video before its content is complete. */
  PreSendMessage(
    message: ImMessage,
    receiver: string,
    topicID: string,
    returnMsgId: ReturnedMessageId | undefined,
  ): Promise<unknown>
  SendMessage(
    message: ImMessage,
    receiver: string,
    topicID: string,
    priority: number,
    onlineUserOnly: boolean,
    offlinePushInfo: object,
    returnMsgId: ReturnedMessageId | undefined,
  ): Promise<SendResult>
}

/** What the engine asks the host; it needs the answer at once. */
export interface ImPlugin {
  GetUnixTimeMS(): bigint
  GetHeartbeatData(): Record<string, Uint8Array>
  AutoSyncCommunity(): boolean
  /** Whether an identity group in a mention list is one of the signed-in user's. */
  IsAtCustom(groupID: string, mentionId: string): boolean
}

export interface ImConnectionListener {
  OnConnecting(): void
  OnConnectSuccess(): void
  OnConnectFailed(errorCode: number, errorMessage: string): void
  /** The user signed in elsewhere. */
  OnKickedOffline(): void
  OnUserSigExpired(): void
  OnSelfInfoUpdated(info: unknown): void
  OnUserStatusChanged(statuses: unknown[]): void
  OnUserInfoUpdated(info: unknown): void
  OnUserSystemNotification(type: number, sender: string, customData: Uint8Array): void
  OnAllSystemNotification(type: number, sender: string, customData: Uint8Array): void
}

export interface ImSimpleMessageListener {
  OnRecvC2CTextMessage(messageId: string, sender: string, text: string): void
  OnRecvC2CCustomMessage(messageId: string, sender: string, customData: Uint8Array): void
  OnRecvGroupTextMessage(messageId: string, groupID: string, sender: string, text: string): void
  OnRecvGroupCustomMessage(
    messageId: string,
    groupID: string,
    sender: string,
    customData: Uint8Array,
  ): void
}

export interface ImGroupListener {
  OnMemberEnter(groupID: string, members: NativeGroupMember[]): void
  OnMemberLeave(groupID: string, member: NativeGroupMember): void
  OnMemberInvited(groupID: string, operator: NativeGroupMember, members: NativeGroupMember[]): void
  OnMemberKicked(groupID: string, operator: NativeGroupMember, members: NativeGroupMember[]): void
  OnMemberInfoChanged(groupID: string, changes: unknown[]): void
  OnGroupCreated(groupID: string): void
  OnGroupDismissed(groupID: string, operator: NativeGroupMember): void
  OnGroupRecycled(groupID: string, operator: NativeGroupMember): void
  OnGroupInfoChanged(groupID: string, changes: unknown[]): void
  OnGroupAttributeChanged(groupID: string, attributes: unknown): void
  OnReceiveJoinApplication(groupID: string, member: NativeGroupMember, reason: string): void
  OnApplicationProcessed(
    groupID: string,
    operator: NativeGroupMember,
    isAgreed: boolean,
    reason: string,
  ): void
  OnGrantAdministrator(
    groupID: string,
    operator: NativeGroupMember,
    members: NativeGroupMember[],
  ): void
  OnRevokeAdministrator(
    groupID: string,
    operator: NativeGroupMember,
    members: NativeGroupMember[],
  ): void
  OnQuitFromGroup(groupID: string): void
  /** A notice of the server to everybody in the group. */
  OnReceiveRESTCustomData(type: number, groupID: string, customData: Uint8Array): void
  OnTopicCreatedWithID(groupID: string, topicID: string): void
  OnTopicCreatedWithInfo(groupID: string, topic: NativeTopicInfo): void
  OnTopicDeleted(groupID: string, topicIDs: string[]): void
  OnTopicChanged(groupID: string, topic: NativeTopicInfo): void
}

export interface ImMessageListener {
  /** Never called for the user's own sends: their answer is the stored message. */
  OnRecvNewMessage(message: NativeIMMessage): void
  OnRecvHistoryMessage(messages: NativeIMMessage[]): void
  OnRecvC2CReadReceipt(receipts: unknown[]): void
  OnRecvMessageReadReceipts(receipts: unknown[]): void
  OnRecvMessageRevoked(message: NativeIMMessage): void
  OnRecvMessageModified(message: NativeIMMessage): void
  OnRecvCustomMessge(type: unknown, content: unknown): void
}
