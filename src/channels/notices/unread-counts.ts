import type { ImTopic } from '../../im/im-records'
import type { FirstChannelConfig, SecondChannelConfig } from '../notify/channel-config'

type Counted = Pick<
  ImTopic,
  'unreadCount' | 'atUnreadCount' | 'atUserUnreadCount' | 'unReadAtCustomCount' | 'groupAtInfoList'
>

/** What waits for the user in one first-level channel. */
export interface FirstChannelMessageCount {
  /** In rooms whose every message is announced. */
  messageCount: number
  /** Those that are announced because they mention him. */
  atMessageCount: number
  hasAtMessage: boolean
  countForAtMe: number
  countForAtAll: number
  notifyStatus: number
  realUnreadMessage: number
}

interface Room {
  topic: Counted
  /** Absent where the user may not view it. */
  config: SecondChannelConfig | undefined
  /** Whether the user is looking at it. */
  isWatched: boolean
}

/** Counts anew each time, so that no miscount lasts. */
export function countUnread(
  channel: FirstChannelConfig | undefined,
  rooms: Room[],
): FirstChannelMessageCount {
  const count: FirstChannelMessageCount = {
    messageCount: 0,
    atMessageCount: 0,
    hasAtMessage: false,
    countForAtMe: 0,
    countForAtAll: 0,
    notifyStatus: channel?.channelNotifyStatus ?? 0,
    realUnreadMessage: 0,
  }
  for (const { topic, config, isWatched } of rooms) {
    if (isWatched || !channel?.inside || !config || config.lockStatus) continue
    const unread = topic.unreadCount ?? 0
    const hasMentions = (topic.groupAtInfoList?.length ?? 0) > 0
    const mentions = hasMentions ? (topic.atUnreadCount ?? 0) : 0
    const ofUser = hasMentions ? (topic.atUserUnreadCount ?? 0) : 0
    count.realUnreadMessage += unread
    count.countForAtMe += ofUser
    count.countForAtAll += mentions - ofUser
    if (config.notifyStatus === 1) {
      count.messageCount += unread
      count.atMessageCount += mentions
    } else {
      const ofGroups = topic.unReadAtCustomCount ?? 0
      count.atMessageCount += config.identityNotifyStatus === 1 ? ofGroups : ofUser
    }
  }
  return { ...count, hasAtMessage: count.atMessageCount > 0 }
}
