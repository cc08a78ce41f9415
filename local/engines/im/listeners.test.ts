/*
 * Checks which group listener method is called for announcements about topics and members, with
 * which arguments and in which order. Each row pairs an announcement with the calls it should
 * cause.
 */
import { expect, test } from 'vitest'
import type { Announcement } from '../../platform/im/protocol'
import { type Listeners, tellListeners } from './listeners'

const user = (hashId: string) => ({ hashId, nickname: '', avatar: '', channelNickname: '' })
const [members, operator] = [[user('a'), user('b')], user('c')]
/**
 * Compares members by userID alone, so the other fields of the native records may change without
 * breaking these rows.
 */
const [a, b, c] = ['a', 'b', 'c'].map((userID) => expect.objectContaining({ userID }))

// Leaving is the one row with two calls, because it is told member by member; the other member
// announcements pass the whole list in one call.
test.each<[Announcement, ...calls: unknown[][]]>([
  [{ type: 'topicCreated', topicId: 't' }, ['OnTopicCreatedWithID', 'g', 't']],
  [{ type: 'topicsDeleted', topicIds: ['t'] }, ['OnTopicDeleted', 'g', ['t']]],
  [{ type: 'membersEntered', members }, ['OnMemberEnter', 'g', [a, b]]],
  [{ type: 'membersLeft', members }, ['OnMemberLeave', 'g', a], ['OnMemberLeave', 'g', b]],
  [{ type: 'membersInvited', members, operator }, ['OnMemberInvited', 'g', c, [a, b]]],
  [{ type: 'membersKicked', members, operator }, ['OnMemberKicked', 'g', c, [a, b]]],
])('$type', (announcement, ...calls) => {
  const heard: unknown[][] = []
  // Any method read from this proxy records its name and arguments, so a call that no row expects
  // also shows up in the comparison.
  const group = new Proxy({} as NonNullable<Listeners['group']>, {
    get:
      (_, name) =>
      (...values: unknown[]) =>
        heard.push([name, ...values]),
  })
  tellListeners({ group }, { type: 'announcement', to: { groupId: 'g' }, announcement })
  expect(heard).toEqual(calls)
})
