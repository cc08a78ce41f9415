import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import type { Announcement } from '#common/im/protocol'
import { groupIdOf, messageIdOf, topicIdOf } from '../local/platform/im/ids'
import { lin, xia } from '../local/platform/seeds/people'
import type { Application } from './harness/application'
import type { Platform } from './harness/platform'
import { test } from './harness/test'

/** What the page of a client keeps for these tests. */
declare global {
  var chat: InstanceType<NonNullable<typeof pzim>>
  var heard: Record<string, unknown[]>
}

const CHANNEL = 6100001
const HALL = topicIdOf(CHANNEL, 7100002)

/** Signs the application's IM client in, and collects what the page hears. */
async function openChat(app: Application, platform: Platform, uid: number) {
  const page = await app.window('mainWindow')
  const data = await platform.control.signIn(uid)
  const token = `${uid}_${data.short_token.short_token}`
  const { hashUid: userHashId } = await platform.control.account(uid)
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
    [userHashId, token, uid] as const,
  )
  expect(answer).toBe('succes')
  return { page, token }
}

test('a message travels from one client to another, and so does its withdrawal', async ({
  app,
  platform,
  start,
}) => {
  const other = await start()
  const sender = await openChat(app, platform, lin)
  const reader = await openChat(other, platform, xia)

  const sent = await sender.page.evaluate(async (to) => {
    const payload = { text: '周六见', atUserList: [] }
    const message = chat.createTextMessage({ to, conversationType: 'GROUP', payload })
    const { message: stored } = (await chat.sendMessage(message)).data.message
    if (typeof stored === 'string') throw new Error(stored)
    return stored
  }, HALL)
  expect(sent).toMatchObject({ status: 'success', payload: { text: '周六见' }, nick: '林间小鹿' })

  const readerHeard = (name: string) => reader.page.evaluate((name) => heard[name] ?? [], name)
  await vi.waitFor(async () => expect(await readerHeard('onMessageReceived')).toEqual([[sent]]))

  await sender.page.evaluate((message) => chat.revokeMessage(message as never), sent)
  const revoked = { ID: sent.ID, sequence: sent.sequence, isRevoked: true }
  await vi.waitFor(async () =>
    expect(await readerHeard('onMessageRevoked')).toMatchObject([[revoked]]),
  )
  const [newest, older] = await reader.page.evaluate(async (to) => {
    const conversationID = `GROUP${to}`
    const { data } = await chat.getMessageList({ conversationID, count: 3 })
    const sequence = (data.messageList[0]?.sequence ?? 0) - 1
    const next = { conversationID, count: 2, direction: 0, sequence }
    return [data, (await chat.getMessageListHopping(next)).data] as const
  }, HALL)
  expect(newest.messageList.map(({ sequence }) => sequence)).toEqual([4, 5, 6])
  expect(newest.messageList.at(-1)).toMatchObject(revoked)
  expect(older.messageList.map(({ sequence }) => sequence)).toEqual([2, 3])
  expect(older).toMatchObject({ isCompleted: false, nextMessageSeq: 1 })

  await other.end()
  const folder = join(other.dataFolder, 'BizLog')
  const logs = await Promise.all(
    (await readdir(folder)).map((name) => readFile(join(folder, name), 'utf8')),
  )
  expect(logs.join()).toContain(`收到新消息-OnRecvNewMessage-[${HALL}]：`)
  expect(logs.join()).toContain('删除sdk')
  expect(logs.join()).not.toContain(reader.token.split('_')[1])
})

test('changed messages, topics and members reach the page', async ({ platform, app, signOut }) => {
  await signOut()
  const { page } = await openChat(app, platform, xia)
  // The IM client raises no event of its own for invitations.
  await page.evaluate(() => {
    hostChannel.on('IM_ON_MEMBER_INVITED', (_event, value) => (heard.invited = [value]))
  })
  const [groupID, topicID] = [groupIdOf(CHANNEL), topicIdOf(CHANNEL, 1)]
  const user = (hashId: string) => ({ hashId, nickname: '', avatar: '', channelNickname: '' })
  const [members, operator] = [[user('a'), user('b')], user('c')]
  const tell = (news: Announcement) => platform.control.announce({ firstChannelId: CHANNEL }, news)

  const ID = messageIdOf(7100002, 5)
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
