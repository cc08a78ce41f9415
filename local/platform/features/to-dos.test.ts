/*
 * Drives the to-do routes through signed-in clients of a platform of its own. The first test
 * follows one to-do from its creation through viewing and confirming to its end by hand, trying
 * each guarded step with somebody who lacks the right. The second covers the deadline and a room
 * that the reader may not view.
 */
import { expect, test } from 'vitest'
import { ownPlatform } from '../own-platform'
import { lin, visitor, xia, ye } from '../seeds/people'

const firstChannelId = 6100001
const MEETING = 7100003
const SIGN_IN_ROOM = 7100010
const MANAGERS_ROOM = 7100006
const NOT_ALLOWED = 403

const platform = ownPlatform()
const { as } = platform

type Client = Awaited<ReturnType<typeof as>>

const listOf = async (client: Client, secondChannelId: number) =>
  (await client.get('second/secondaryConfigList', { secondChannelId })).data.todoList

/** Whether the side bar marks the room for this user. */
async function isMarked(client: Client, secondChannelId: number) {
  const { data } = await client.get('v3/second/secondChannelListExtInfo', { firstChannelId })
  return data.secondIdToExtInfoMap[secondChannelId]?.todoFlag === 1
}

test('a manager of the room asks, its members confirm, and he alone sees who did and ends it', async () => {
  const [manager, member, guest] = await Promise.all([as(xia), as(ye), as(visitor)])
  // endTime is the type of one of the offered deadlines, not a moment.
  const wanted = { firstChannelId, secondChannelId: MEETING, seqId: 1, endTime: 1 }
  expect(await member.post('todo/create', wanted)).toMatchObject({ error: NOT_ALLOWED })
  expect(await manager.post('todo/create', wanted)).toMatchObject({ error: 0 })
  // The first to-do for this message is still open, so the same request now counts as a duplicate.
  expect(await manager.post('todo/create', wanted)).toMatchObject({ msg: '该消息已是待办' })

  const [{ todoId }] = await listOf(member, MEETING)
  const toDo = { firstChannelId, secondChannelId: MEETING, todoId }
  expect(await isMarked(member, MEETING)).toBe(true)
  expect(await guest.post('todo/finishTodo', toDo)).toMatchObject({ error: NOT_ALLOWED })
  await member.post('todo/viewTodo', toDo)
  // Viewing changes only the member's own status; the number of confirmations stays at 0.
  expect(await listOf(member, MEETING)).toMatchObject([{ todoStatus: 2, todoFinishNum: 0 }])
  // The second confirmation finds the member already among those who are done, so the count below
  // is 1 and not 2.
  for (const _again of [1, 2]) await member.post('todo/finishTodo', toDo)
  expect(await listOf(manager, MEETING)).toMatchObject([{ todoStatus: 1, todoFinishNum: 1 }])
  // The mark belongs to each user: it goes for the member who confirmed and stays for the manager,
  // who did not.
  expect([await isMarked(member, MEETING), await isMarked(manager, MEETING)]).toEqual([false, true])

  const page = { ...toDo, offset: 0, limit: 20 }
  expect(await member.get('todo/doneUserList', page)).toMatchObject({ error: NOT_ALLOWED })
  expect((await manager.get('todo/doneUserList', page)).data).toMatchObject({
    total: 1,
    records: [{ uid: ye, nickName: '夜里写诗' }],
  })
  expect(await member.post('todo/end', toDo)).toMatchObject({ error: NOT_ALLOWED })
  expect(await manager.post('todo/end', toDo)).toMatchObject({ error: 0 })
  expect(await listOf(manager, MEETING)).toEqual([])
  // An ended to-do leaves the list but can still be looked up by its id.
  expect((await member.get('todo/detail', toDo)).data).toMatchObject({ status: 2, userStatus: 3 })
})

test('a to-do ends at its deadline, and says nothing of rooms that its reader may not view', async () => {
  const [owner, member] = await Promise.all([as(lin), as(ye)])
  // Nothing is created here first: the room must already hold a to-do from the seed.
  const [{ todoId }] = await listOf(member, SIGN_IN_ROOM)
  await platform.control.expireToDo(todoId)
  expect(await listOf(member, SIGN_IN_ROOM)).toEqual([])
  const toDo = { firstChannelId, secondChannelId: SIGN_IN_ROOM, todoId }
  // Status 1 stands for an end that no person brought about, 2 for one by a manager.
  expect((await member.get('todo/detail', toDo)).data).toMatchObject({ status: 1 })
  expect(await member.post('todo/finishTodo', toDo)).toMatchObject({ msg: '该待办已结束' })

  const hidden = { firstChannelId, secondChannelId: MANAGERS_ROOM, seqId: 1, endTime: 1 }
  expect(await owner.post('todo/create', hidden)).toMatchObject({ error: 0 })
  // For a room that is closed to the reader the list is missing altogether, not empty.
  expect(await listOf(member, MANAGERS_ROOM)).toBeUndefined()
  // Nor can it be reached by way of another room.
  const known = { ...toDo, todoId: todoId + 1 }
  // The to-do's own room is compared with the room asked for, so a viewable room does not open the
  // to-dos of another.
  expect(await member.get('todo/detail', known)).toMatchObject({ msg: '该待办不存在' })
})
