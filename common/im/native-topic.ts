/*
 * Builds the engine's topic record for one reader from the platform's description. The platform
 * lists messages that may mention the reader; readMentions keeps those that do and gives each a
 * bit mask, from which the mention counters are derived.
 */
import {
  MSG_AT_ALL,
  MSG_AT_IDENTITY_GROUP,
  type NativeAtInfo,
  type NativeTopicInfo,
} from '../engines/im-records'
import { toNativeMessage } from './native-records'
import type { ChatTopic, Unread } from './protocol'

/**
 * Powers of two, so that one mention can carry several kinds: 5 means the reader and a group of
 * the reader.
 */
const AT_ME = 1
const AT_ALL = 2
const AT_MY_GROUP = 4

type IsMyGroup = (mentionId: string) => boolean

export function toNativeTopic(
  topic: ChatTopic,
  reader: string,
  isMyGroup: IsMyGroup,
): NativeTopicInfo {
  const { lastMessage, unread } = topic
  // Sequences start at 1, so 0 stands for a topic without messages.
  const lastSequence = BigInt(lastMessage?.sequence ?? 0)
  const mentions = readMentions(unread.mentions, reader, isMyGroup)
  // Counts a mention once if it shares a bit with the kinds: for kinds 3, a mask of 5 counts and a
  // mask of 4 doesn't.
  const countOf = (kinds: number) =>
    BigInt(mentions.filter(({ atType }) => (atType & kinds) !== 0).length)
  return {
    topicID: topic.id,
    topicName: topic.name,
    unreadCount: BigInt(unread.count),
    selfMessageCount: BigInt(unread.ownCount),
    unreadAtCount: countOf(AT_ME | AT_ALL),
    unreadAtMeCount: countOf(AT_ME),
    unReadAtCustomCount: countOf(AT_ME | AT_MY_GROUP),
    groupAtInfoList: mentions.slice(0, 1),
    lastMessages: lastMessage ? [toNativeMessage(lastMessage)] : [],
    readedSeqId: BigInt(topic.readSequence),
    lastConversationSeqId: lastSequence,
    lastMajorConversationSeqId: lastSequence,
  }
}

/** The messages that really mention the reader: the platform doesn't know the identity groups. */
function readMentions(
  mentions: Unread['mentions'],
  reader: string,
  isMyGroup: IsMyGroup,
): NativeAtInfo[] {
  return mentions.flatMap(({ sequence, atUserList }) => {
    const atCustomList = atUserList.filter(
      (id) => id.startsWith(MSG_AT_IDENTITY_GROUP) && isMyGroup(id),
    )
    const atType =
      (atUserList.includes(reader) ? AT_ME : 0) |
      (atUserList.includes(MSG_AT_ALL) ? AT_ALL : 0) |
      (atCustomList.length > 0 ? AT_MY_GROUP : 0)
    return atType === 0 ? [] : [{ atType, seq: BigInt(sequence), atCustomList }]
  })
}
