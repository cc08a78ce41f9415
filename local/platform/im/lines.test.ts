import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import {
  type ChatEvent,
  IM_PATH,
  type PlatformFrame,
  type RequestAnswer,
  type RequestName,
  type RequestValue,
  WEB_IM_PATH,
} from '#common/im/protocol'
import { control } from '../control-client'
import { type RunningPlatform, startPlatform } from '../platform'
import { admin, lin, muted, phoneless, visitor, xia, ye } from '../seeds/people'
import { plantSeeds } from '../seeds/seed'
import { signedInClient } from '../web-api-client'
import { topicIdOf } from './ids'
import type { ImPath } from './paths'

const BOARD_GAMES = topicIdOf(6100001, 7100002)
const BOOKS = topicIdOf(6100003, 7300001)

const dataDir = mkdtempSync(join(tmpdir(), 'lines-'))
const { accounts } = plantSeeds().state
const hashIdOf = (uid: number) => accounts[uid]?.hashUid ?? ''
let platform: RunningPlatform
let orders: ReturnType<typeof control>

beforeAll(async () => {
  platform = await startPlatform({ dataDir })
  orders = control(platform.addresses.main)
})
afterEach(() => orders.reset())
afterAll(async () => {
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

/** A client of one path that keeps all it hears. */
class Client {
  readonly events: ChatEvent[] = []
  position: number | undefined
  ended: string | undefined
  #socket: WebSocket
  #lastId = 0
  #answers = new Map<number, (frame: PlatformFrame) => void>()

  constructor(path: ImPath) {
    const address = path === 'web' ? WEB_IM_PATH : IM_PATH
    const origin = path === 'web' ? { origin: 'https://app.zvpages.test' } : {}
    this.#socket = new WebSocket(platform.addresses.main.replace('http', 'ws') + address, origin)
    this.#socket.on('message', (text) => {
      const frame: PlatformFrame = JSON.parse(String(text))
      if ('position' in frame) this.position = frame.position
      if ('events' in frame) this.events.push(...frame.events)
      else if ('ended' in frame) this.ended = frame.ended
      else this.#answers.get(frame.id)?.(frame)
    })
  }

  async ask<Name extends RequestName>(name: Name, value: RequestValue<Name>) {
    if (this.#socket.readyState === WebSocket.CONNECTING) {
      await new Promise((resolve) => this.#socket.once('open', resolve))
    }
    const id = this.#lastId++
    this.#socket.send(JSON.stringify({ id, name, value }))
    const answer = await new Promise<PlatformFrame>((resolve) => this.#answers.set(id, resolve))
    if ('refusal' in answer) throw answer.refusal
    return (answer as { value: RequestAnswer<Name> }).value
  }

  write = (topicId: string, text: string) => {
    const elements = [{ elemType: 1 as const, text }]
    const random = Math.ceil(Math.random() * 1e9)
    const rest = { clientTime: 0, priority: 0, atUserList: [], cloudCustomData: '' }
    return this.ask('send', { topicId, random, elements, ...rest })
  }

  texts = () =>
    this.events.map((event) =>
      event.type === 'announcement' ? event.announcement.type : event.message.elements[0],
    )
}

async function signedIn(uid: number, path: ImPath, position?: number): Promise<Client> {
  const client = new Client(path)
  const { http, token: shortToken } = await signedInClient(platform.addresses, uid)
  const { data } = await http.get<{ sig: string }>('/japi/channel/pc/user/bjSign')
  const token = path === 'web' ? (data?.sig ?? '') : shortToken
  await client.ask('signIn', { hashId: hashIdOf(uid), token, ...(position && { position }) })
  return client
}

test('what happens in a channel is heard on its own path alone', async () => {
  const sender = { native: await signedIn(lin, 'native'), web: await signedIn(lin, 'web') }
  const reader = { native: await signedIn(xia, 'native'), web: await signedIn(xia, 'web') }
  await sender.native.write(BOARD_GAMES, '晚上好')
  await sender.web.write(BOOKS, '读完了')
  await orders.notify({ firstChannelId: 6100003 }, 1113)
  await orders.notify({ uid: xia }, 1205)

  await vi.waitFor(() => expect(reader.native.events).toHaveLength(2))
  await vi.waitFor(() => expect(reader.web.events).toHaveLength(2))
  expect(reader.native.texts()).toEqual([{ elemType: 1, text: '晚上好' }, 'notice'])
  expect(reader.web.texts()).toEqual([{ elemType: 1, text: '读完了' }, 'notice'])
  await expect(sender.web.write(BOARD_GAMES, '')).rejects.toMatchObject({ text: '该子频道不存在' })
  await expect(reader.native.ask('history', { topicId: BOOKS, count: 5 })).rejects.toBeTruthy()
  const topics = await reader.native.ask('topics', {})
  expect(topics).toEqual(await reader.web.ask('topics', {}))
  expect(topics.map(({ id }) => id)).toContain(BOOKS)
})

test('an answer goes on from no further than its asker has heard', async () => {
  const [sender, reader] = [await signedIn(lin, 'native'), await signedIn(xia, 'native')]
  const start = reader.position ?? 0
  const hearOne = async () => {
    const written = sender.write(BOARD_GAMES, '哈')
    await reader.ask('groups', {})
    expect(reader.events).toHaveLength((reader.position ?? 0) - start)
    await written
  }
  await Promise.all(Array.from({ length: 50 }, hearOne))
  await vi.waitFor(() => expect(reader.events).toHaveLength(50))
})

test('in slow mode members wait between two messages; managers hear nothing of it', async () => {
  const [manager, member] = [await signedIn(admin, 'native'), await signedIn(ye, 'native')]
  await orders.setSlowMode(7100002, 60)
  for (const text of ['一', '二']) {
    expect(await manager.write(BOARD_GAMES, text)).not.toHaveProperty('result')
  }
  await member.write(BOARD_GAMES, '一')
  await expect(member.write(BOARD_GAMES, '二')).rejects.toMatchObject({ code: 10104 })
})

test('a sign-in ends the older one of its own path and no other', async () => {
  const older = { native: await signedIn(lin, 'native'), web: await signedIn(lin, 'web') }
  const newer = await signedIn(lin, 'web')
  await vi.waitFor(() => expect(older.web.ended).toBe('kicked'))
  await older.native.ask('groups', {})
  await newer.ask('groups', {})
  expect(older.native.ended).toBeUndefined()
})

test('whoever comes back from another computer hears what he wrote there', async () => {
  const here = await signedIn(lin, 'native')
  await here.write(BOARD_GAMES, '我去公司了')
  const there = await signedIn(lin, 'native')
  await there.write(BOARD_GAMES, '我到了')
  const back = await signedIn(lin, 'native', here.position)
  await vi.waitFor(() => expect(back.texts()).toEqual([{ elemType: 1, text: '我到了' }]))
  expect([...here.events, ...there.events]).toEqual([])
})

test.each([
  ['the owner', lin, undefined],
  ['an administrator', admin, undefined],
  ['a member', ye, undefined],
  ['a muted member', muted, 10106],
  ['a member without a phone number', phoneless, 10108],
  ['a visitor', visitor, 10100],
])('a text of %s', async (_name, uid, code) => {
  const client = await signedIn(uid, 'native')
  const outcome = await client.write(BOARD_GAMES, '有人吗').catch((refusal) => refusal.code)
  if (code) expect(outcome).toBe(code)
  else expect(outcome).toHaveProperty('message.sequence')
})

test('a member learns nothing of a room that he may not view', async () => {
  const [owner, member] = [await signedIn(lin, 'native'), await signedIn(ye, 'native')]
  const topicId = topicIdOf(6100001, 7100006)
  const { message } = await owner.write(topicId, '这里只有我们')
  await owner.write(BOARD_GAMES, '大家好')
  await vi.waitFor(() => expect(member.texts()).toEqual([{ elemType: 1, text: '大家好' }]))
  expect((await member.ask('topics', {})).map(({ id }) => id)).not.toContain(topicId)
  expect(await member.ask('find', [message.id])).toEqual([])
  await expect(member.ask('history', { topicId, count: 5 })).rejects.toMatchObject({ code: 403 })
  await expect(member.write(topicId, '我也来')).rejects.toMatchObject({ code: 10103 })
})

test('a mute holds until it ends, and its user is told of both', async () => {
  const client = await signedIn(xia, 'native')
  await orders.mute(xia)
  await expect(client.write(BOARD_GAMES, '喂')).rejects.toMatchObject({ code: 10106 })
  await orders.unmute(xia)
  await client.write(BOARD_GAMES, '我回来了')
  const notices = client.events.map((event) => event.type === 'announcement' && event.announcement)
  expect(notices).toMatchObject([
    { bizType: 1205, data: { muteReason: '多次刷屏', timeType: 1 } },
    { bizType: 1205, data: { muteReason: '', timeType: 0 } },
  ])
})
