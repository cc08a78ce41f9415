import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import type { Announcement } from '#common/im/protocol'
import { groupIdOf, messageIdOf, topicIdOf } from '../local/platform/im/ids'
import { lin, xia } from '../local/platform/seeds/people'
import { test as base } from './harness/test'

/** What the page of a client keeps for these tests. */
declare global {
  var chat: InstanceType<NonNullable<typeof pzim>>
  var heard: Record<string, unknown[]>
}

const CHANNEL = 6100001
const ROOM = 7100002
const HALL = topicIdOf(CHANNEL, ROOM)

/** A page whose IM client is signed in for itself, and which collects what it hears. */
const test = base.extend('chat', { scope: 'file' }, async ({ app, platform }) => {
  const page = await app.window('mainWindow')
  const data = await platform.control.signIn(lin)
  const token = `${lin}_${data.short_token.short_token}`
  const { hashUid: userHashId } = await platform.control.account(lin)
  const answer = await page.evaluate(
    ([userHashId, token, userId]) => {
      if (!pzim || !IM_EVENT) throw new Error('The page has no IM client')
      globalThis.chat = pzim.create({ SDKAppID: 1000 })
      globalThis.heard = {}
      for (const name of Object.values(IM_EVENT)) {
        chat.on(name, (value: unknown) => (heard[name] = [...(heard[name] ?? []), value]))
      }
      const account = { nickname: '', avatar: '', jwtToken: '', clientType: 42, did: 'device' }
      return chat.login({ ...account, userHashId, userId, token, shortToken: token })
    },
    [userHashId, token, lin] as const,
  )
  expect(answer).toBe('succes')
  return { page, token }
})

const conversationID = `GROUP${HALL}`

test('messages go out and come in as the history has them, and so do withdrawals', async ({
  app,
  chat: { page, token },
  platform,
}) => {
  const sent = await page.evaluate(async (to) => {
    const payload = { text: '周六见', atUserList: [] }
    const message = chat.createTextMessage({ to, conversationType: 'GROUP', payload })
    const { message: stored } = (await chat.sendMessage(message)).data.message
    if (typeof stored === 'string') throw new Error(stored)
    return stored
  }, HALL)
  expect(sent).toMatchObject({ status: 'success', payload: { text: '周六见' }, nick: '林间小鹿' })

  await platform.control.postMessages(ROOM, [{ uid: xia, text: '我也去' }])
  const hears = (name: string) => page.evaluate((name) => heard[name] ?? [], name)
  const readNewest = (count: number) =>
    page.evaluate(async (options) => (await chat.getMessageList(options)).data.messageList, {
      conversationID,
      count,
    })
  await vi.waitFor(async () => expect(await hears('onMessageReceived')).toHaveLength(1))
  const [[received]] = (await hears('onMessageReceived')) as [[typeof sent]]
  expect(received).toMatchObject({ payload: { text: '我也去' }, nick: '夏天的汽水' })
  expect(await readNewest(2)).toEqual([sent, received])

  await page.evaluate((message) => chat.revokeMessage(message as never), sent)
  await platform.control.revokeMessage(String(received.ID), xia)
  const revoked = { ID: received.ID, sequence: received.sequence, isRevoked: true }
  await vi.waitFor(async () =>
    expect((await hears('onMessageRevoked')).at(-1)).toMatchObject([revoked]),
  )
  const newest = await readNewest(3)
  expect(newest.map(({ sequence }) => sequence)).toEqual([5, 6, 7])
  expect(newest.map(({ isRevoked }) => isRevoked)).toEqual([false, true, true])
  const older = await page.evaluate(
    async (options) => (await chat.getMessageListHopping(options)).data,
    { conversationID, count: 2, direction: 0, sequence: 4 },
  )
  expect(older.messageList.map(({ sequence }) => sequence)).toEqual([3, 4])
  expect(older).toMatchObject({ isCompleted: false, nextMessageSeq: 2 })

  const folder = join(app.dataFolder, 'BizLog')
  const logs = await Promise.all(
    (await readdir(folder)).map((name) => readFile(join(folder, name), 'utf8')),
  )
  expect(logs.join()).toContain(`收到新消息-OnRecvNewMessage-[${HALL}]：`)
  // Neither secrets nor what people say.
  for (const kept of [token.split('_')[1], '周六见', '我也去']) {
    expect(logs.join()).not.toContain(kept)
  }
})

test('changed messages, topics and members reach the page', async ({
  platform,
  chat: { page },
}) => {
  // The IM client raises no event of its own for invitations.
  await page.evaluate(() => {
    globalThis.heard = {}
    hostChannel.on('IM_ON_MEMBER_INVITED', (_event, value) => (heard.invited = [value]))
  })
  const [groupID, topicID] = [groupIdOf(CHANNEL), topicIdOf(CHANNEL, 1)]
  const user = (hashId: string) => ({ hashId, nickname: '', avatar: '', channelNickname: '' })
  const [members, operator] = [[user('a'), user('b')], user('c')]
  const tell = (news: Announcement) => platform.control.announce({ firstChannelId: CHANNEL }, news)

  const ID = messageIdOf(ROOM, 5)
  await platform.control.editMessage(ID, '周日见')
  await tell({ type: 'topicCreated', topicId: topicID })
  await tell({ type: 'topicsDeleted', topicIds: [topicID] })
  await tell({ type: 'membersEntered', members })
  await tell({ type: 'membersLeft', members })
  await tell({ type: 'membersInvited', members, operator })
  await tell({ type: 'membersKicked', members, operator })

  const [a, b, opUser] = [{ userID: 'a' }, { userID: 'b' }, { userID: 'c' }]
  await vi.waitFor(async () =>
    expect(await page.evaluate(() => heard)).toMatchObject({
      onMessageModified: [[{ ID, payload: { text: '周日见' } }]],
      onTopicCreated: [{ groupID, topicID }],
      onTopicDeleted: [{ groupID, topicIDList: [topicID] }],
      memberIn: [{ groupID, memberList: [a, b] }],
      memberOut: [
        { groupID, member: a },
        { groupID, member: b },
      ],
      invited: [{ groupID, opUser, memberList: [a, b] }],
      memberKick: [{ groupID, opUser, memberList: [a, b] }],
    }),
  )
})
