import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { ImInstance, ImMessageManager, ImPlugin } from '#common/engines/im'
import { MSG_AT_ALL, type NativeIMMessage } from '#common/engines/im-records'
import { control } from '../platform/control-client'
import { groupIdOf, topicIdOf } from '../platform/im/ids'
import { type RunningPlatform, startPlatform } from '../platform/platform'
import { lin, xia, ye } from '../platform/seeds/people'
import { plantSeeds } from '../platform/seeds/seed'
import { webApiClient } from '../platform/web-api-client'
import { ZVIMManager } from './im'

const CHANNEL = 6100001
const HALL = topicIdOf(CHANNEL, 7100002)
const TABLE = topicIdOf(CHANNEL, 7100004)
const MY_GROUP = '__kImSDK_MesssageAtCustom__I_77'

const dataDir = mkdtempSync(join(tmpdir(), 'im-'))
const { accounts } = plantSeeds().state
const hashIdOf = (uid: number) => accounts[uid]?.hashUid ?? ''
let platform: RunningPlatform
let orders: ReturnType<typeof control>

async function start() {
  platform = await startPlatform({ dataDir, lastAddresses: platform?.addresses })
  process.env.ZV_LOCAL_PLATFORM = platform.addresses.main
  orders = control(platform.addresses.main)
}
beforeAll(async () => {
  await start()
  ZVIMManager.InitSDK({ initPath: '', env: 2, deviceId: '', logLevel: 4, logPath: '' })
})
afterEach(async () => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  for (const { instance } of clients.splice(0)) ZVIMManager.DestroyInstance(instance)
  await orders.reset()
})
afterAll(async () => {
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

const plugin: ImPlugin = {
  GetUnixTimeMS: () => BigInt(Date.now()),
  GetHeartbeatData: () => ({ testjs: new TextEncoder().encode('testff') }),
  AutoSyncCommunity: () => true,
  IsAtCustom: (_groupID, id) => id === MY_GROUP,
}

/** An engine with its user, and every call of its listeners. */
class Client {
  readonly heard: [name: string, ...values: unknown[]][] = []
  readonly instance: ImInstance
  readonly messages: ImMessageManager

  constructor(readonly uid: number) {
    const listener = new Proxy({} as never, {
      get:
        (_, name: string) =>
        (...values: unknown[]) =>
          this.heard.push([name, ...values]),
    })
    this.instance = ZVIMManager.CreateInstance(1000, plugin) as ImInstance
    this.messages = this.instance.GetMessageManager() as ImMessageManager
    this.instance.AddSDKListener(listener)
    this.instance.AddGroupListener(listener)
    this.messages.AddAdvancedMsgListener(listener)
    clients.push(this)
  }

  async signIn(): Promise<boolean> {
    const { short_token: short, jwt_token: jwt } = await orders.signIn(this.uid)
    const token = `${this.uid}_${short.short_token}`
    const http = webApiClient(platform.addresses, {
      getToken: async () => token,
      getJwtToken: async () => jwt,
    })
    const { data } = await http.get<{ uid: string }>('/japi/channel/pc/user/bjSign')
    return this.instance.Login(data?.uid ?? '', token, '', 42)
  }

  calls<Value = unknown>(name: string): Value[] {
    return this.heard
      .filter(([each]) => each === name)
      .map(([, ...values]) => values.at(-1) as Value)
  }

  texts = () => this.calls<NativeIMMessage>('OnRecvNewMessage').map(textOf)

  async topic(id = HALL) {
    const manager = this.instance.GetGroupManager()
    const [reply] = (await manager?.GetTopicInfoList(groupIdOf(CHANNEL), [id])) ?? []
    return reply?.topicInfo
  }

  async write(text: string, { to = HALL, at = [] as string[] } = {}) {
    const message = this.messages.CreateTextAtMessage(text, at)
    return this.messages.SendMessage(message, '', to, 0, false, {}, { retVal: '' })
  }
}
const clients: Client[] = []

async function signedIn(uid: number): Promise<Client> {
  const client = new Client(uid)
  expect(await client.signIn()).toBe(true)
  return client
}

const textOf = ({ elemList: [element] }: NativeIMMessage) =>
  element && 'text' in element ? element.text : ''

test('a message reaches every other member once, with a changed topic after it', async () => {
  const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
  const before = await reader.topic()
  const { msg } = await sender.write('晚上好', { at: [hashIdOf(xia)] })
  const seq = BigInt(before?.lastConversationSeqId ?? 0) + 1n
  expect(msg).toMatchObject({
    seq,
    status: 2,
    sender: hashIdOf(lin),
    nickName: '林间小鹿',
    groupID: HALL,
  })

  await vi.waitFor(() => expect(reader.calls('OnTopicChanged')).toHaveLength(1))
  expect(reader.heard.slice(-2)).toEqual([
    ['OnRecvNewMessage', msg],
    ['OnTopicChanged', groupIdOf(CHANNEL), await reader.topic()],
  ])
  expect(await reader.topic()).toMatchObject({
    unreadCount: BigInt(before?.unreadCount ?? 0) + 1n,
    unreadAtMeCount: 1n,
    lastMessages: [msg],
  })
  expect(sender.texts()).toEqual([])
})

test('only the user whose token it is gets in, and a later sign-in ends the earlier one', async () => {
  const { short_token: token } = await orders.signIn(lin)
  const stranger = new Client(xia).instance
  expect(await stranger.Login(hashIdOf(xia), String(token.short_token), '', 42)).toBe(false)

  const [first, second] = [await signedIn(lin), await signedIn(lin)]
  await vi.waitFor(() => expect(first.calls('OnKickedOffline')).toHaveLength(1))
  await expect(first.write('还在吗')).rejects.toMatchObject({ errorMsg: '聊天服务未登录' })
  expect(await first.signIn()).toBe(true)
  await vi.waitFor(() => expect(second.calls('OnKickedOffline')).toHaveLength(1))
  expect(second.calls('OnConnecting')).toHaveLength(1)
})

describe('while the line is down', () => {
  test('nothing is lost: 200 missed messages follow once each and in order', async () => {
    const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
    const unread = Number((await reader.topic(TABLE))?.unreadCount)
    await orders.disconnect(xia, 60)
    const sent = Array.from({ length: 200 }, (_, index) => `第${index}条`)
    await Promise.all(sent.map((text) => sender.write(text, { to: TABLE })))
    await orders.notify({ firstChannelId: CHANNEL }, 1101, { secondChannelId: 7100004 })
    expect(reader.texts()).toEqual([])

    await orders.disconnect(xia, 0)
    await vi.waitFor(() => expect(reader.calls('OnTopicChanged')).toHaveLength(1), 5000)
    expect(reader.texts()).toEqual(sent)
    expect(reader.calls('OnReceiveRESTCustomData')).toHaveLength(1)
    expect(reader.calls('OnTopicChanged')).toMatchObject([{ unreadCount: BigInt(unread + 200) }])
    expect(
      reader.heard.map(([name]) => name).filter((name) => name.startsWith('OnConnect')),
    ).toEqual(expect.arrayContaining(['OnConnectFailed', 'OnConnectSuccess']))
  })

  test('a message whose answer is lost is sent again and stored once', async () => {
    const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
    await orders.cutAnswer('/local/im/send')
    const { msg } = await sender.write('只说一次')
    const last = await sender.write('下一句')
    expect(last.msg.seq).toBe(msg.seq + 1n)
    await vi.waitFor(() => expect(reader.texts()).toEqual(['只说一次', '下一句']))
  })

  test('reading up to here leaves later messages unread', async () => {
    const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
    await orders.disconnect(xia, 0.2)
    const marked = reader.messages.MarkGroupMessageAsRead(HALL)
    await sender.write('你没看到的')
    await marked
    expect(await reader.topic()).toMatchObject({ unreadCount: 1n })
  })

  test('what waits for half a minute has failed, and a message never goes out', async () => {
    const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
    await orders.disconnect(lin, 60)
    await vi.waitFor(() => expect(sender.calls('OnConnectFailed')).toHaveLength(1))
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    const history = { getType: 1, count: 3, groupID: HALL } as const
    const late = [sender.write('太晚了'), sender.messages.GetHistoryMessageList(history)]
    const failures = Promise.allSettled(late)
    await vi.advanceTimersByTimeAsync(30_000)
    const reason = expect.objectContaining({ errorMsg: '聊天服务没有响应' })
    expect(await failures).toEqual(late.map(() => ({ status: 'rejected', reason })))
    await orders.disconnect()
    const last = sender.write('正好')
    await vi.advanceTimersByTimeAsync(10_000)
    await last
    await vi.waitFor(() => expect(reader.texts()).toEqual(['正好']))
  })

  test('a message that may have arrived fails neither with time nor with a new sign-in', async () => {
    const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    await orders.cutAnswer('/local/im/send')
    const sent = sender.write('到了没有')
    await orders.disconnect(lin, 60)
    await vi.advanceTimersByTimeAsync(36_000)
    await orders.disconnect()
    await sender.instance.Logout()
    await sender.signIn()
    const { msg } = await sent
    expect(reader.calls('OnRecvNewMessage')).toEqual([msg])
  })

  test('the line tries again every second at first', async () => {
    const client = await signedIn(lin)
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    await orders.disconnect(lin, 60)
    for (let attempts = 1; attempts < 8; attempts++) {
      await vi.waitFor(() => expect(client.calls('OnConnectFailed')).toHaveLength(attempts))
      await vi.advanceTimersByTimeAsync(1000)
    }
    await orders.disconnect()
    await vi.advanceTimersByTimeAsync(1000)
    await vi.waitFor(() => expect(client.calls('OnConnectSuccess')).toHaveLength(2))
  })

  test('a user signs out, and a sign-in fails', async () => {
    const client = await signedIn(lin)
    await orders.disconnect(undefined, 60)
    await vi.waitFor(() => expect(client.calls('OnConnectFailed')).toHaveLength(1))
    await client.instance.Logout()
    await expect(client.signIn()).rejects.toMatchObject({ errorMsg: '无法连接聊天服务' })
  })
})

test('a user who signs in anew misses nothing, and stays signed in where that fails', async () => {
  const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
  await reader.instance.Logout()
  await sender.write('换密钥的时候')
  await reader.signIn()
  await vi.waitFor(() => expect(reader.texts()).toEqual(['换密钥的时候']))

  await orders.disconnect(xia, 1)
  await expect(reader.signIn()).rejects.toMatchObject({ errorMsg: '无法连接聊天服务' })
  await sender.write('断线的时候')
  await vi.waitFor(() => expect(reader.texts()).toHaveLength(2), 5000)
})

describe('on a line that has died unnoticed', () => {
  async function onDeadLine(client: Client, task: () => void, seconds: number) {
    await client.topic()
    const send = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(() => {})
    task()
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    await vi.waitFor(() => expect(client.calls('OnConnectFailed')).toHaveLength(1))
    send.mockRestore()
  }

  test('a message leaves on a new one after ten seconds, whatever else is done', async () => {
    const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    let sent: Promise<unknown> | undefined
    const writeAndLookAround = () => {
      sent = sender.write('听得到吗')
      setTimeout(() => sender.messages.ActiveTopic(groupIdOf(CHANNEL), HALL), 6000)
    }
    await onDeadLine(sender, writeAndLookAround, 10)
    await vi.advanceTimersByTimeAsync(250)
    await sent
    await vi.waitFor(() => expect(reader.texts()).toEqual(['听得到吗']))
  })

  test('a computer that wakes up notices without being asked', async () => {
    vi.useFakeTimers({
      toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
      shouldAdvanceTime: true,
    })
    const client = await signedIn(lin)
    await onDeadLine(client, () => vi.setSystemTime(Date.now() + 3600_000), 12)
  })
})

test('a restart of the platform loses no message and no sign-in', async () => {
  const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
  const { msg } = await sender.write('重启之前')
  await platform.close()
  const pending = sender.write('重启之后')
  await start()
  expect((await pending).msg.seq).toBe(msg.seq + 1n)
  await vi.waitFor(() => expect(reader.texts()).toEqual(['重启之前', '重启之后']), 5000)
  expect(await reader.messages.FindMessages([String(msg.msgID)])).toEqual([msg])
})

test('counters follow the read marks; groups are asked of the plug-in', async () => {
  const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
  await reader.messages.MarkGroupMessageAsRead(groupIdOf(CHANNEL))
  expect(await reader.topic()).toMatchObject({ unreadCount: 0n, groupAtInfoList: [] })

  const OTHER_GROUP = MY_GROUP.replace('77', '78')
  await sender.write('谁都不找')
  await sender.write('找别的组', { at: [OTHER_GROUP] })
  const { msg } = await sender.write('找你们组', { at: [OTHER_GROUP, MY_GROUP] })
  await sender.write('找你', { at: [hashIdOf(xia)] })
  await sender.write('找所有人和你', { at: [MSG_AT_ALL, hashIdOf(xia)] })
  await sender.write('找所有人', { at: [MSG_AT_ALL] })
  await reader.write('我自己说的', { at: [MSG_AT_ALL] })
  const counters = {
    unreadCount: 6n,
    selfMessageCount: 1n,
    unreadAtCount: 3n,
    unreadAtMeCount: 2n,
    unReadAtCustomCount: 3n,
    groupAtInfoList: [{ atType: 4, seq: msg.seq, atCustomList: [MY_GROUP] }],
  }
  expect(reader.calls('OnTopicChanged').at(-1)).toMatchObject({ ...counters, selfMessageCount: 0n })
  expect(await reader.topic()).toMatchObject(counters)

  await reader.messages.MarkGroupMessageAsRead(HALL)
  expect(reader.calls('OnTopicChanged').at(-1)).toMatchObject({
    unreadCount: 0n,
    unreadAtCount: 0n,
    readedSeqId: (await reader.topic())?.lastConversationSeqId,
  })
})

test('history pages include their start', async () => {
  const client = await signedIn(lin)
  const texts = Array.from({ length: 9 }, (_, index) => `${index + 1}`)
  for (const text of texts) await client.write(text, { to: TABLE })
  const page = async (getType: 1 | 2, lastMsgSeq?: bigint) => {
    const start = lastMsgSeq === undefined ? {} : { lastMsgSeq }
    const request = { getType, count: 3, groupID: TABLE, ...start }
    return (await client.messages.GetHistoryMessageList(request)).map(textOf).join('')
  }
  expect(await page(1)).toBe('789')
  expect(await page(1, 5n)).toBe('345')
  expect(await page(1, 2n)).toBe('12')
  expect(await page(1, 0n)).toBe('')
  expect(await page(2, 5n)).toBe('567')
  expect(await page(2, 9n)).toBe('9')
  expect(await page(2, 10n)).toBe('')
})

test('a revoked message stays in its place', async () => {
  const [sender, reader] = [await signedIn(lin), await signedIn(xia)]
  const { msg } = await sender.write('说错了')
  await expect(reader.messages.RevokeMessage(msg)).rejects.toMatchObject({ errorCode: 400 })
  const revoked = await sender.messages.RevokeMessage(msg)
  expect(revoked).toMatchObject({ seq: msg.seq, isRevoke: true, status: 6 })
  await vi.waitFor(() => expect(reader.calls('OnRecvMessageRevoked')).toEqual([revoked]))
  expect(await reader.messages.FindMessages([String(msg.msgID)])).toEqual([revoked])
})

test('sends are refused on command, to outsiders and in slow mode', async () => {
  const [owner, member] = [await signedIn(lin), await signedIn(ye)]
  await orders.refuseSend(10106, '您已被禁言')
  await expect(owner.write('?')).rejects.toEqual({ errorCode: 10106, errorMsg: '您已被禁言' })
  const elsewhere = { to: topicIdOf(6100002, 7200001) }
  await expect(member.write('?', elsewhere)).rejects.toMatchObject({ errorCode: 10100 })

  await orders.setSlowMode(7100002, 60)
  const { customResult } = await member.write('慢慢说')
  const { slowSpeedLimitTime, ...rest } = JSON.parse(new TextDecoder().decode(customResult))
  expect(rest).toEqual({
    slowSpeedMode: 60,
    slowSpeedModePlaceHolder: expect.stringContaining('60'),
  })
  expect(slowSpeedLimitTime - Date.now() / 1000).toBeGreaterThan(58)
  await expect(member.write('太快')).rejects.toMatchObject({ errorCode: 10104 })
})

test('notices reach one user, the members of a channel, or everybody', async () => {
  const [member, outsider] = [await signedIn(lin), await signedIn(ye)]
  await orders.notify({ uid: ye }, 1203, { firstChannelId: 1 })
  await orders.notify({ firstChannelId: 6100002 }, 1104)
  await orders.notify('all', 1402)
  const notices = ({ heard }: Client) =>
    heard
      .filter(([name]) => /Notification|REST/.test(name))
      .map(([name, , from, data]) => [name, from, new TextDecoder().decode(data as Uint8Array)])
  const toAll = ['OnAllSystemNotification', 'admin', '{"bizType":1402,"data":{}}']
  await vi.waitFor(() =>
    expect([notices(member), notices(outsider)]).toEqual([
      [['OnReceiveRESTCustomData', groupIdOf(6100002), '{"bizType":1104,"data":{}}'], toAll],
      [
        ['OnUserSystemNotification', 'admin', '{"bizType":1203,"data":{"firstChannelId":1}}'],
        toAll,
      ],
    ]),
  )
})

test('a visitor reads along in the open channel, and hears no other', async () => {
  const [member, visitor] = [await signedIn(lin), await signedIn(ye)]
  const topic = topicIdOf(6100002, 7200001)
  await member.write('只有成员听到', { to: topic })
  await visitor.messages.ActiveTopic(groupIdOf(6100002), topic)
  const page = { getType: 1, count: 1, groupID: topic } as const
  expect((await visitor.messages.GetHistoryMessageList(page)).map(textOf)).toEqual(['只有成员听到'])
  await member.write('欢迎来看看', { to: topic })
  await vi.waitFor(() => expect(visitor.calls('OnTopicChanged')).toHaveLength(1))
  await visitor.messages.DeactiveTopic(groupIdOf(6100002), topic)
  await visitor.topic()
  await member.write('你走了', { to: topic })
  await member.write('回到大厅')
  await vi.waitFor(() => expect(visitor.texts()).toEqual(['欢迎来看看', '回到大厅']))
})

test('the platform knows where a user is', async () => {
  const client = await signedIn(lin)
  await client.messages.ActiveTopic(groupIdOf(CHANNEL), HALL)
  client.instance.SetHeartbeatData('PCU', new TextEncoder().encode('{"cif":1}'))
  const data = { testjs: 'testff', PCU: '{"cif":1}' }
  await vi.waitFor(async () =>
    expect(await orders.presence(lin)).toEqual({ openTopicId: HALL, data }),
  )
  await client.instance.Logout()
  await vi.waitFor(async () => expect(await orders.presence(lin)).toBeNull())

  const { short_token: next } = await orders.signIn(xia)
  await client.instance.Login(hashIdOf(xia), `${next.short_token}`, '', 42)
  const nothing = { openTopicId: '', data: { testjs: 'testff' } }
  expect(await orders.presence(xia)).toEqual(nothing)
})
