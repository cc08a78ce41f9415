import type { NativeAtInfo, NativeTopicInfo } from '#common/engines/im-records'
import { integerOf } from '../engine-values'
import { fromTopicMessage } from './message-cpp-back'

/** A sub-channel with the signed-in user's counters. */
export type Topic = ReturnType<typeof toTopic>

export function toTopic(info: NativeTopicInfo, groupID: string) {
  const lastMessage = fromTopicMessage(info.lastMessages?.[0] ?? {})
  // The engine's own value for it can lag behind the message.
  const lastSequence = lastMessage.sequence
  return {
    customData: '',
    topicID: info.topicID,
    groupID,
    topicName: info.topicName,
    unreadCount: integerOf(info.unreadCount) ?? 0,
    selfMessageCount: integerOf(info.selfMessageCount) ?? 0,
    groupAtInfoList: (info.groupAtInfoList ?? []).map((mention) => ({
      groupID,
      topicID: info.topicID,
      ...mentionOf(mention),
    })),
    lastMessage,
    readedSeqID: integerOf(info.readedSeqId),
    nextMessageSeq: lastSequence === undefined ? undefined : lastSequence + 1,
    lastConversationSeqId: lastSequence,
    lastMajorConversationSeqID: integerOf(info.lastMajorConversationSeqId),
    /** Unread messages that mention the user or everybody. */
    atUnreadCount: integerOf(info.unreadAtCount) ?? 0,
    /** Of these, the ones that name the user. */
    atUserUnreadCount: integerOf(info.unreadAtMeCount) ?? 0,
    /** Unread messages that name the user or an identity group of the user. */
    unReadAtCustomCount: integerOf(info.unReadAtCustomCount) ?? 0,
  }
}

function mentionOf({ atType, seq, atCustomList }: NativeAtInfo) {
  return { atType, atTypeArray: [atType], messageSequence: integerOf(seq), atCustomList }
}
