import type { HoppingPage, ImGroup, ImMessage, ImTopic, LatestPage, SendResult } from './im-records'

export interface NewMessageOptions {
  nick: string
  avatar: string
  /** The topic's id. */
  to: string
  conversationType: string
  /** Whatever the message's kind has. */
  payload: never
  onProgress: ((done: number) => void) | undefined
  cloudCustomData: string
}

export interface HistoryOptions {
  conversationID: string
  count: number
  sequence: number
  /** 0 towards older messages, 1 towards newer ones. */
  direction: number
}

export interface LatestOptions {
  conversationID: string
  count: number
  nextReqMessageID: number | string | undefined
}

export interface TopicPlace {
  groupID: string
  topicID: string
}

/**
 * What both IM clients offer, with the names and records of the IM service's web client. Where a
 * request fails, they reject or answer with an `error` or `code` that isn't 0. They are properties,
 * whose parameters the compiler compares strictly: those of methods could ask for more.
 */
export interface ImClient {
  createTextMessage: (options: NewMessageOptions) => ImMessage
  createTextAtMessage: (options: NewMessageOptions) => ImMessage
  createImageMessage: (options: NewMessageOptions) => ImMessage
  createVideoMessage: (options: NewMessageOptions) => ImMessage
  createFaceMessage: (options: NewMessageOptions) => ImMessage
  createCustomMessage: (options: NewMessageOptions) => ImMessage
  /**
   * The native client answers refusals as well, in the place of the stored message. A method, since
   * each client takes the records that it has made itself, which are more than these.
   */
  sendMessage(
    message: ImMessage,
  ): Promise<{ code: number; data: { message: ImMessage | SendResult } }>
  /** The web client also answers the message as it is now. */
  revokeMessage: (message: ImMessage) => Promise<{ code: number; data: unknown }>
  getMessageList: (options: LatestOptions) => Promise<{ error?: number; data: Partial<LatestPage> }>
  getMessageListHopping: (
    options: HistoryOptions,
  ) => Promise<{ error?: number; data: Partial<HoppingPage> }>
  setMessageRead: (conversation: { conversationID: string }) => Promise<unknown>
  getTopicList: (options: {
    groupID: string
    topicIDList: string[]
  }) => Promise<{ data: { successTopicList?: ImTopic[] } }>
  getJoinedCommunityList: () => Promise<{ data: { groupList: ImGroup[] } }>

  // The web client knows nothing of these.
  batchMarkConversationReaded?: (groupID: string) => Promise<unknown>
  setTopicActive?: (topic: TopicPlace) => Promise<unknown>
  setTopicDeactive?: (topic: TopicPlace) => Promise<unknown>
  addHeartbeatPayload?: (type: string, data: object) => Promise<unknown>
}
