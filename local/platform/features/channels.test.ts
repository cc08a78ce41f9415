/*
 * Checks the channel routes from the outside, through requests of different seeded people to one
 * platform. That platform is shared by all the tests and keeps what they change: a room that one
 * test switches notices for is deleted by the next, and a later one arranges the rooms that are
 * left. The order of the tests therefore matters. Refusals are told apart by their error number in
 * the answer.
 */
import { expect, test } from 'vitest'
import { ownPlatform } from '../own-platform'
import { admin, lin, muted, phoneless, visitor, xia, ye } from '../seeds/people'

const firstChannelId = 6100001
const HALL = 7100002
const MANAGERS_ROOM = 7100006

const platform = ownPlatform()
const { as } = platform

test('whoever may not view a room gets no permissions in it', async () => {
  // Returns the whole answer and not just its data, because the refusals below are told by error.
  const ask = async (uid: number, secondChannelId: number) =>
    (await as(uid)).get('v3/second/permission', { secondChannelId })
  expect(await ask(ye, MANAGERS_ROOM)).toMatchObject({ error: 403 })
  // The same room refuses a member and somebody from outside with different numbers, so clients
  // can tell the two cases apart.
  expect(await ask(visitor, MANAGERS_ROOM)).toMatchObject({ error: 10125 })
  // Viewing needs no membership here: the answer succeeds, but with inside 0 and no permissions.
  expect(await ask(visitor, HALL)).toMatchObject({
    error: 0,
    data: { permissionList: [], inside: 0, imType: 1, extFirstChannelId: firstChannelId },
  })
  // Ownership counts per channel: lin owns the channel of the other rooms, but here she is only a
  // member.
  expect(await ask(lin, 7300001)).toMatchObject({ data: { imType: 2, inside: 1, isOwner: 0 } })
  expect((await ask(admin, MANAGERS_ROOM)).data.permissionList).toContain('permission.chat.speak')
})

test('members can leave a channel, its owner can not', async () => {
  const points = async (uid: number) => {
    const { data } = await (await as(uid)).get('v3/first/permission', { firstChannelId })
    return data.firstPermissionList
  }
  const exit = 'permission.firstChannel.more.exit'
  // Being an administrator doesn't take away the right to leave; only owning the channel does.
  // Somebody who hasn't joined gets an empty list, as there is nothing to leave.
  expect(await points(ye)).toContain(exit)
  expect(await points(admin)).toContain(exit)
  expect(await points(lin)).not.toContain(exit)
  expect(await points(visitor)).toEqual([])
})

test('after the first time only channels whose switches have changed are told', async () => {
  const user = await as(xia)
  const fetchSince = async (opTime: number) =>
    (await user.get('notify/fetchAllConfig', { opTime })).data
  // An opTime of 0 stands for a client that knows nothing yet, so all its channels are told.
  const all = await fetchSince(0)
  expect(all.channelInfos[firstChannelId].secondChannelStatusMap).toMatchObject({ [HALL]: 0 })
  // The room is left out of the map altogether, not listed with a 0, for somebody who may not view
  // it. The array form makes the id one key.
  expect(all.channelInfos[firstChannelId].secondChannelStatusMap).not.toHaveProperty([
    MANAGERS_ROOM,
  ])
  // Asked again with the time just received, the answer has no channelInfos and the same opTime.
  expect(await fetchSince(all.opTime)).toEqual({ opTime: all.opTime })

  const ids = `${HALL},7100003`
  const change = { firstChannelId, notifyStatus: 1, source: 2, secondChannelIdsStr: ids }
  expect(await user.post('second/notify/set', change)).toMatchObject({ error: 0 })
  // Uses the time from before the change, so the change counts as news. Only the channel concerned
  // may come back.
  const news = await fetchSince(all.opTime)
  expect(Object.keys(news.channelInfos)).toEqual([`${firstChannelId}`])
  expect(news.channelInfos[firstChannelId].secondChannelStatusMap).toMatchObject({ [HALL]: 1 })
})

test('managers change and delete rooms; others are refused', async () => {
  const [owner, guide, member] = [await as(lin), await as(xia), await as(ye)]
  const place = { firstChannelId, secondChannelId: 7100003 }
  const edit = { ...place, name: '约个局', permissionList: '[{"type":2,"identityGroupList":[]}]' }
  // The refused attempt comes first; after the successful one it couldn't show that the member
  // changed nothing.
  expect(await member.post('second/config/edit', edit)).toMatchObject({ error: 403 })
  expect(await guide.post('second/config/edit', edit)).toMatchObject({ error: 0 })
  expect(await guide.get('second/config/info', place)).toMatchObject({ data: { name: '约个局' } })

  // The guide may edit this room but not delete it: the two are separate rights.
  expect(await guide.post('second/config/delete', place)).toMatchObject({ error: 403 })
  expect(await owner.post('second/config/delete', place)).toMatchObject({ error: 0 })
  // Once deleted, the room is unknown even to the owner, hence 400 and not 403.
  expect(await owner.get('v3/second/permission', place)).toMatchObject({ error: 400 })
  const { data } = await owner.get('group/rank/list', { firstChannelId })
  // Searching the whole answer as text finds the id wherever it might be nested.
  expect(JSON.stringify(data)).not.toContain('7100003')
})

test('only the owner appoints administrators', async () => {
  const groups = (await (await as(lin)).get('v3/identityGroup/manage', { firstChannelId })).data
  // The group is looked up by its type, since its id isn't fixed in this test.
  const { identityGroupId } = groups.find(({ type }: { type: number }) => type === 2)
  const { hashUid } = await platform.control.account(ye)
  // Members are named by hashUid, in a list sent as JSON text.
  const change = { firstChannelId, identityGroupId, memberList: JSON.stringify([hashUid]) }
  // The administrator's try comes before the owner's, as ye would already be in the group
  // afterwards.
  expect(await (await as(admin)).post('identityGroup/member/add', change)).toMatchObject({
    error: 403,
  })
  expect(await (await as(lin)).post('identityGroup/member/add', change)).toMatchObject({
    error: 0,
  })
})

test('a mute shows in the record of its user until it ends', async () => {
  const user = await as(muted)
  const mute = async () => (await user.get('v3/first/userInfo', { firstChannelId })).data.muteInfo
  expect(await mute()).toMatchObject({ muteReason: '多次刷屏', timeType: 1 })
  await platform.control.unmute(muted)
  // toEqual, so that no field of the ended mute may linger: all are present but emptied.
  expect(await mute()).toEqual({ muteReason: '', muteTime: '', timeType: 0 })
})

test('managers arrange the rooms; what they did not know of yet stays in its place', async () => {
  const [owner, member] = [await as(lin), await as(ye)]
  const list = async () =>
    (await owner.get('v3/second/secondChannelList', { firstChannelId })).data.userSecondChannelList
  // biome-ignore lint/suspicious/noExplicitAny: what a client sends back is what it was told.
  const before: any[] = await list()
  const [first, ...groups] = before
  // Takes the first room out of the first group; the remaining rooms are compared at the end.
  const [moved, ...rooms] = first.secondChannelList
  // slice(1) leaves one more room out of the request, as if the sender had not heard of it. The
  // other groups are sent in reverse to show that their order changes too.
  const groupList = [{ ...first, secondChannelList: rooms.slice(1) }, ...groups.toReversed()]
  // The moved room is the only one sent for its new group; the rooms already there are left
  // unnamed and must follow behind it.
  groupList[1] = { ...groupList[1], secondChannelList: [moved] }
  const order = { firstChannelId, groupList: JSON.stringify(groupList) }
  expect(await member.post('group/rank/edit', order)).toMatchObject({ error: 403 })
  expect(await owner.post('group/rank/edit', order)).toMatchObject({ error: 0 })

  const ids = (group: { secondChannelList: { secondChannelId: number }[] }) =>
    group.secondChannelList.map(({ secondChannelId }) => secondChannelId)
  const after = await list()
  expect(after.map(({ groupId }: { groupId: number }) => groupId)).toEqual(
    groupList.map(({ groupId }) => groupId),
  )
  // The room that was not sent is still in its group, while the moved one has left it.
  expect(ids(after[0])).toEqual(ids({ secondChannelList: rooms }))
  expect(ids(after[1])[0]).toBe(moved.secondChannelId)

  // A room of another channel can't be pulled into this one by naming it in an order.
  const foreign = [{ groupId: 0, secondChannelList: [{ secondChannelId: 7200001 }] }]
  const wrong = { firstChannelId, groupList: JSON.stringify(foreign) }
  expect(await owner.post('group/rank/edit', wrong)).toMatchObject({ error: 400 })
})

test('managers make rooms and groups; rooms of a deleted group stand above all others', async () => {
  const manager = await as(admin)
  const groups = async () =>
    (await manager.get('group/rank/list', { firstChannelId })).data.groupList.map(
      (group: { groupId: number; secondChannelList: { secondChannelId: number }[] }) => ({
        id: group.groupId,
        rooms: group.secondChannelList.map(({ secondChannelId }) => secondChannelId),
      }),
    )
  const group = { firstChannelId, groupName: '夏天' }
  expect(await (await as(ye)).post('group/add', group)).toMatchObject({ error: 403 })
  // The answer's data is the new group's id itself, which the room is then made in.
  const { data: groupId } = await manager.post('group/add', group)
  const room = { firstChannelId, groupId, name: '四号桌', type: 3 }
  const { data: id } = await manager.post('second/config/add', room)
  // Exactly one room: a new group starts empty and holds only what was added to it.
  expect(await groups()).toContainEqual({ id: groupId, rooms: [id] })

  expect(await manager.post('group/delete', { firstChannelId, groupId })).toMatchObject({
    error: 0,
  })
  const [first, ...others] = await groups()
  // Group 0 holds rooms that belong to no named group. Other rooms may stand there as well, so
  // only the presence of this one is checked.
  expect(first).toMatchObject({ id: 0, rooms: expect.arrayContaining([id]) })
  expect(others.map((other: { id: number }) => other.id)).not.toContain(groupId)

  // The chat still has the old room's messages.
  await manager.post('second/config/delete', { firstChannelId, secondChannelId: id })
  const { data: next } = await manager.post('second/config/add', { ...room, groupId: 0 })
  // Had the number been given out again, the new room would show the old one's messages.
  expect(next).toBeGreaterThan(Number(id))
})

test('whoever has a phone founds a channel from a template, and owns it', async () => {
  const icon = `${platform.addresses.main}/picture/avatar-5.png`
  const wish = { firstChannelName: '夜读', icon, banner: '', templateId: 1, defaultName: 0 }
  // Each call sends the same valid wish with single fields replaced, so a refusal can only come
  // from the replaced field or from the person asking.
  const found = async (uid: number, changes: object = {}) =>
    (await as(uid)).post('v3/first/applyCreateChannel', { ...wish, ...changes })
  expect(await found(phoneless)).toMatchObject({ error: 21005 })
  // One wrong field at a time, so that one check can't hide the failure of another.
  for (const wrong of [{ firstChannelName: 'abc' }, { icon: '' }, { templateId: 99 }]) {
    expect(await found(ye, wrong)).toMatchObject({ error: 400 })
  }

  const { data } = await found(ye)
  const place = data as { firstChannelId: number }
  const founder = await as(ye)
  const { data: info } = await founder.get('v3/first/basicInfo', place)
  // The template must have brought a default room; its id isn't known beforehand, so any value
  // will do.
  expect(info).toMatchObject({
    firstChannelName: '夜读',
    defaultSecondChannelId: expect.anything(),
  })
  const { data: rooms } = await founder.get('group/rank/list', place)
  expect(rooms.groupList).toContainEqual(expect.objectContaining({ groupName: '语音房' }))

  // Clients may still know something of the first one.
  await founder.post('v3/first/applyCloseChannel', place)
  // The number goes up by one although the first channel was closed: ids aren't given out twice.
  expect((await found(ye)).data).toEqual({ firstChannelId: place.firstChannelId + 1 })
})
