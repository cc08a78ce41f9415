import { expect, test } from 'vitest'
import { countUnread } from './unread-counts'

const topic = {
  unreadCount: 5,
  atUnreadCount: 2,
  atUserUnreadCount: 1,
  unReadAtCustomCount: 3,
  groupAtInfoList: [{}] as never[],
}
const joined = { inside: 1 }
const room = { topic, config: { notifyStatus: 1 }, isWatched: false }

test.each([
  ['every message of a room with notices', joined, room, [5, 2, 1, 1, 5]],
  [
    'no mentions where none are listed',
    joined,
    { ...room, topic: { ...topic, groupAtInfoList: [] } },
    [5, 0, 0, 0, 5],
  ],
  ['mentions of oneself alone in a quiet room', joined, { ...room, config: {} }, [0, 1, 1, 1, 5]],
  [
    'those of identity groups as well, where they are announced',
    joined,
    { ...room, config: { identityNotifyStatus: 1 } },
    [0, 3, 1, 1, 5],
  ],
  ['nothing in a locked room', joined, { ...room, config: { lockStatus: 1 } }, [0, 0, 0, 0, 0]],
  ['nothing that the user is reading', joined, { ...room, isWatched: true }, [0, 0, 0, 0, 0]],
  ['nothing that he may not view', joined, { ...room, config: undefined }, [0, 0, 0, 0, 0]],
  ['nothing for a visitor', { inside: 0 }, room, [0, 0, 0, 0, 0]],
])('counts %s', (_case, channel, counted, expected) => {
  const count = countUnread(channel, [counted])
  expect([
    count.messageCount,
    count.atMessageCount,
    count.countForAtMe,
    count.countForAtAll,
    count.realUnreadMessage,
  ]).toEqual(expected)
})
