import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { defaults } from '#common/config/table'
import type { NativeIMMessage } from '#common/engines/im-records'
import type { ReceivedRecord } from '#common/ipc/im'
import { IMMiddleware } from './im-middleware'
import type { PageEvents } from './page-events'

const listeners = new Map<string, (event: object, payload: unknown) => void>()
const invoke = vi.fn()

const hostChannel = {
  environment: {
    version: '1.6.4',
    config: { ...defaults, CLIENT_ID: '40', TOPIC_PREFIX: '@TOPIC#_' },
  },
  on: (channel: string, listener: (event: object, payload: unknown) => void) =>
    listeners.set(channel, listener),
  send: () => {},
  // Electron copies what crosses the border, and refuses what can't be copied.
  invoke: async (channel: string, value: unknown) => invoke(channel, structuredClone(value)),
}

vi.mock('./uploads/first-frame', () => ({
  captureFirstFrame: async () => ({ picture: new Blob(['picture']), width: 9, height: 9 }),
}))
vi.stubGlobal('hostChannel', hostChannel)
afterAll(() => vi.unstubAllGlobals())

const answer = (type: 'resolved' | 'rejected', payload?: unknown) =>
  invoke.mockResolvedValue({ ok: true, value: { type, payload } })

const user = {
  userHashId: 'hash-1',
  token: 'secret',
  shortToken: 'secret',
  did: 'device',
  nickname: '小明',
  avatar: 'https://pictures.test/me',
  userId: 1,
  jwtToken: '',
  clientType: 40,
}
const topic = { to: 'group@TOPIC#_7', conversationType: 'GROUP' }

let client: IMMiddleware

beforeEach(async () => {
  answer('resolved', 'succes')
  client = IMMiddleware.create({ SDKAppID: 1000 })
  expect(await client.login(user)).toBe('succes')
  invoke.mockClear()
})

const record = (fields: Partial<NativeIMMessage>) => ({ sender: 'hash-2', elemList: [], ...fields })

test('a text leaves as plain data with the mark of this client, and comes back as stored', async () => {
  const payload = { text: '你好', atUserList: ['hash-2'] }
  const cloudCustomData = '{"dot":{"ct":0},"subType":"face"}'
  const message = client.createTextAtMessage({ ...topic, payload, cloudCustomData })
  const customResult = new TextEncoder().encode('{"slowSpeedMode":5}')
  answer('resolved', { msg: record({ seq: 3n, sender: 'hash-1' }), customResult })
  const { data } = await client.sendMessage(message)
  expect(invoke).toHaveBeenCalledExactlyOnceWith('IM_SEND_MESSAGE', {
    type: 1,
    payload,
    topicId: topic.to,
    cloudCustomData: '{"dot":{"ct":"40","did":"device","ver":"1.6.4"},"subType":"face"}',
  })
  expect(data.message).toMatchObject({
    code: 0,
    message: { sequence: 3, nick: '小明', avatar: user.avatar, resultData: '{"slowSpeedMode":5}' },
  })
})

test.each([
  [
    { code: 10106, message: '您已被禁言-10106' },
    { code: 10106, message: '您已被禁言' },
  ],
  [{ message: '2026-1-1 前禁言-10106' }, { code: 10106, message: '2026-1-1 前禁言' }],
  [
    { code: '80001', message: 'e-mail' },
    { code: 80001, message: 'e-mail' },
  ],
  [{ message: '连接-断开' }, { code: -1, message: '连接-断开' }],
  [{}, { code: -1, message: '' }],
])('a send that fails with %o is answered with %o', async (error, expected) => {
  answer('rejected', JSON.stringify(error))
  const message = client.createTextMessage({ ...topic, payload: '你好' })
  expect(await client.sendMessage(message)).toEqual({ code: 0, data: { message: expected } })
})

test('a send without an answer of the IM side fails in words for users', async () => {
  invoke.mockResolvedValue({ ok: true, value: undefined })
  const message = client.createTextMessage({ ...topic, payload: '你好' })
  const { data } = await client.sendMessage(message)
  expect(data.message).toEqual({ code: -1, message: '连接失败, 请稍后再试' })
})

test('readers find in a custom message what its writer put there', async () => {
  const data = '{"bizType":1301,"data":{"lotteryId":5}}'
  answer('resolved', { msg: record({ seq: 3n }) })
  await client.sendMessage(client.createCustomMessage({ ...topic, payload: { data } }))
  const customInfo = { msgType: '', data, desc: '', extension: '' }
  expect(invoke.mock.lastCall).toMatchObject(['IM_SEND_MESSAGE', { payload: { customInfo } }])
})

test('a custom message whose data is no JSON fails in words for users', async () => {
  const message = client.createCustomMessage({ ...topic, payload: { data: 'no JSON' } })
  const { data } = await client.sendMessage(message)
  expect(data.message).toEqual({ code: -1, message: '发送失败, 请稍后再试' })
  expect(invoke).not.toHaveBeenCalled()
})

const uploaded = JSON.stringify({
  error: 0,
  data: { url: 'https://a.example/p', width: 9, height: 9, size: 7, md5: 'md5' },
})

/** Requests that wait for a test to answer them. */
function holdUploads() {
  const held: { isAborted: boolean; onload(): void }[] = []
  class HeldRequest {
    upload = {}
    isAborted = false
    open() {}
    abort() {
      this.isAborted = true
    }
    setRequestHeader() {}
    getAllResponseHeaders = () => ''
    send() {
      held.push(this as never)
    }
  }
  vi.stubGlobal('XMLHttpRequest', HeldRequest)
  vi.stubGlobal('location', new URL('https://app.test'))
  vi.stubGlobal('document', { cookie: '' })
  return vi.waitFor.bind(vi, () => held[0] ?? expect.fail('No upload yet')) as () => Promise<
    (typeof held)[0]
  >
}

test.for<[outcome: string, nextUser: typeof user, code: number]>([
  ['goes out for the same user with a new token', { ...user, token: 'new' }, 0],
  ['ends, and is not sent as that of the next user', { ...user, userHashId: 'hash-2' }, 2400],
])('a picture that is being uploaded %s', async ([, nextUser, code]) => {
  const upload = holdUploads()
  const payload = { file: new File(['content'], 'a.png') }
  const sent = client.sendMessage(client.createImageMessage({ ...topic, payload }))
  const request = await upload()
  await client.login(nextUser)
  expect(request.isAborted).toBe(code !== 0)
  answer('resolved', { msg: record({ seq: 3n }) })
  Object.assign(request, { status: 200, responseText: uploaded }).onload()
  expect((await sent).data.message.code).toBe(code)
  expect(invoke.mock.calls.some(([channel]) => channel === 'IM_SEND_MESSAGE')).toBe(code === 0)
})

test.each([
  ['whose cover is refused', 200, '{"error":5}', '上传首帧有误'],
  ['whose cover gets no answer', 502, '', '上传首帧网络错误'],
  ['whose permit gets no answer', 200, uploaded, 'offline'],
])('a video %s fails with its own reason', async (_, status, responseText, message) => {
  const upload = holdUploads()
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  const payload = { file: new File(['content'], 'a.mp4') }
  const sent = client.sendMessage(client.createVideoMessage({ ...topic, payload }))
  Object.assign(await upload(), { status, responseText }).onload()
  expect((await sent).data.message).toEqual({ code: -1, message })
})

test('revoking looks the message up and never asks for one that is not there', async () => {
  answer('resolved', [])
  expect(await client.revokeMessage({ ID: '5' })).toMatchObject({ error: -1, code: -1 })
  expect(invoke).toHaveBeenCalledExactlyOnceWith('IM_ON_FIND_MSG', ['5'])
  answer('resolved', [record({ msgID: 5n })])
  expect(await client.revokeMessage({ ID: '5' })).toMatchObject({ error: 0, code: 0 })
  expect(invoke).toHaveBeenLastCalledWith('IM_REVOKE_MSG', record({ msgID: 5n }))
})

test('history comes in order, without unsent messages, and tells where to go on', async () => {
  const conversation = { conversationID: `GROUP${topic.to}`, count: 20 }
  const from = { ...conversation, sequence: 3 }
  answer('resolved', [record({ seq: 3n }), record({ seq: 2n }), record({ seq: 9n, status: 3 })])
  const newest = await client.getMessageList(conversation)
  expect(invoke).toHaveBeenLastCalledWith('IM_GET_MESSAGE_LIST', { topicID: topic.to, count: 20 })
  expect(newest.data.messageList.map(({ sequence }) => sequence)).toEqual([2, 3])
  expect(newest.data).toMatchObject({ isCompleted: false, nextReqMessageID: 4 })
  const page = (direction: number) => client.getMessageListHopping({ ...from, direction })
  expect(await page(0)).toMatchObject({ data: { nextMessageSeq: 1 } })
  expect(await page(1)).toMatchObject({ data: { nextMessageSeq: 4 } })

  answer('resolved', [record({ seq: 1n })])
  expect(await page(0)).toMatchObject({ data: { nextMessageSeq: 0, isCompleted: false } })
  answer('resolved', [])
  expect(await page(1)).toMatchObject({ data: { nextMessageSeq: 0, isCompleted: true } })
  answer('resolved', undefined)
  expect(await page(0)).toEqual({ error: -1, data: { messageList: [] } })
})

test('what the host receives is raised in one list of messages and notices', () => {
  const heard = vi.fn()
  client.on('onMessageReceived', heard)
  const receive = (...records: object[]) => listeners.get('IM_RECIVE_MSSAGE')?.({}, records)
  const notice = '{"bizType":1203,"data":{}}'
  const customData = new TextEncoder().encode(notice)
  receive(
    { ...record({ seq: 1n }), imReceiveType: 'OnRecvNewMessage' },
    { customData, imReceiveType: 'OnAllSystemNotification' },
    { customData, imReceiveType: 'OnUserSystemNotification' },
    { imReceiveType: 'unknown' } as unknown as ReceivedRecord,
  )
  expect(heard).toHaveBeenCalledOnce()
  expect(heard.mock.calls[0]?.[0]).toMatchObject([
    { sequence: 1, from: 'hash-2' },
    {
      type: 'TIMGroupSystemNoticeElem',
      conversationType: '@TIM#SYSTEM',
      payload: { operationType: 255, userDefinedField: notice },
    },
    { conversationType: 'C2C', conversationID: 'C2CSYSTEM_1017', payload: { text: notice } },
  ])
})

test('the host is asked with the ids and texts that the engine takes', async () => {
  await client.setMessageRead({ conversationID: `GROUP${topic.to}` })
  expect(invoke).toHaveBeenLastCalledWith('IM_SET_MESSAGE_READ', topic.to)
  await client.setMessageRead({ conversationID: 'C2Chash-2' })
  expect(invoke).toHaveBeenLastCalledWith('IM_SET_MESSAGE_READ', 'hash-2')
  await client.addHeartbeatPayload('PCU', { cif: 1 })
  expect(invoke).toHaveBeenLastCalledWith('IM_PCU', { type: 'PCU', data: '{"cif":1}' })
})

test('the joined groups are answered and raised', async () => {
  const heard = vi.fn()
  client.on('onGroupListUpdated', heard)
  answer('resolved', [{ groupID: 'group', groupName: '夏天' }])
  const { data } = await client.getJoinedCommunityList()
  expect(data.groupList).toMatchObject([{ groupID: 'group', groupName: '夏天' }])
  expect(heard).toHaveBeenCalledExactlyOnceWith(data.groupList)
})

test('one topic that the engine has not got does not hide the others', async () => {
  const reply = (topicID: string, errorCode = 0) => ({ errorCode, topicInfo: { topicID } })
  answer('resolved', [reply('1'), reply('2', 10010), reply('3')])
  const { data } = await client.getTopicList({ groupID: 'group' })
  expect(data.topicList).toMatchObject([{ topicID: '1', groupID: 'group' }, { topicID: '3' }])
  expect(data.successTopicList).toEqual(data.topicList)
})

test.each([
  ['IM_ON_KICK_OFF', 'kickedOut', { type: 'multipleAccount' }],
  ['IM_NET_STATE_CHANGE', 'netStateChange', { state: 'disconnected' }],
  ['IM_ON_MEMBER_KICK', 'memberKick', { groupID: 'group', members: [] }],
] as const)('what the host tells as %s is raised as %s', (channel, name, payload) => {
  const heard = vi.fn()
  client.on(name, heard)
  listeners.get(channel)?.({}, payload)
  expect(heard).toHaveBeenCalledExactlyOnceWith(payload)
})

test("a topic's counters arrive as numbers, under its group", () => {
  const heard = vi.fn<(update: PageEvents['onTopicUpdated']) => void>()
  client.on('onTopicUpdated', heard)
  const counters = { unreadCount: 5n, unreadAtCount: '3', unreadAtMeCount: '1', readedSeqId: 36n }
  const groupAtInfoList = [{ atType: 2, seq: '40', atCustomList: [] }]
  const info = { topicID: topic.to, ...counters, groupAtInfoList }
  const update = (topicInfo: object) => listeners.get('IM_ON_TOPIC_UPDATE')?.({}, topicInfo)
  update({ ...info, lastMessages: [record({ seq: 41n })], lastConversationSeqId: 7n })
  expect(heard.mock.lastCall?.[0]).toMatchObject({
    groupID: 'group',
    topic: {
      groupID: 'group',
      unreadCount: 5,
      atUnreadCount: 3,
      atUserUnreadCount: 1,
      unReadAtCustomCount: 0,
      readedSeqID: 36,
      lastConversationSeqId: 41,
      nextMessageSeq: 42,
      groupAtInfoList: [{ groupID: 'group', atType: 2, atTypeArray: [2], messageSequence: 40 }],
    },
  })
  update({ ...info, lastMessages: [] })
  expect(heard.mock.lastCall?.[0].topic.nextMessageSeq).toBeUndefined()
})
