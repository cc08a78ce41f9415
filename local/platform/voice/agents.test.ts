import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { PbfReader, PbfWriter } from 'pbf'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { decode, encode, textToBytes } from '#common/voice/signalling/codec'
import { decodeFrame, encodeFrame } from '#common/voice/signalling/frame'
import { METHODS, NOTICES } from '#common/voice/signalling/methods'
import {
  KickType,
  RpcMetaType,
  readJoinChannelResponse,
  readKickEvent,
  readNotifyUserEvent,
  readNotifyUserJoinChannel,
  readUnmuteResponse,
  readVersionResponse,
  readZvrtcGateListResponse,
  writeJoinChannelRequest,
  writeLeaveChannelRequest,
  writeReportLinkLogReq,
  writeUnmuteRequest,
  writeUserKeepaliveMsg,
  writeZvrtcGateListRequest,
} from '#common/voice/signalling/schema.js'
import { control } from '../control-client'
import { type RunningPlatform, startPlatform } from '../platform'
import { lin, xia, ye } from '../seeds/people'
import { signedInClient } from '../web-api-client'
import { agentPaths, streamServerIds } from './schedule'

const HOME = 6100001
const FIRST = 7100004
const SECOND = 7100018
const OFFICE = 7100023
const FULL = 7100024
const ROOMS = 2050000

const dataDir = mkdtempSync(join(tmpdir(), 'voice-'))
let platform: RunningPlatform
let orders: ReturnType<typeof control>
const clients: Client[] = []

beforeAll(async () => {
  platform = await startPlatform({ dataDir })
  orders = control(platform.addresses.main)
})
afterEach(async () => {
  for (const client of clients.splice(0)) client.close()
  await orders.reset()
})
afterAll(async () => {
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

/** A voice client's two lines, and all that comes on them. */
class Client {
  readonly lines: WebSocket[]
  readonly answers: { line: number; method: string; body: Uint8Array }[] = []
  readonly notices: { line: number; method: string; id: string; body: Uint8Array }[] = []
  info: { [field: string]: unknown; session_id: number }
  #last = 0

  constructor(
    readonly uid: number,
    paths = agentPaths.slice(1, 3),
    did = '',
  ) {
    this.info = { user_id: uid, session_id: 0, biz_type: 11, did: textToBytes(did) }
    const { main } = platform.addresses
    this.lines = paths.map((path) => new WebSocket(main.replace('http', 'ws') + path))
    for (const [line, socket] of this.lines.entries()) {
      socket.on('error', () => {})
      socket.on('message', (data: Buffer) => {
        const { meta, body } = decodeFrame(data) ?? {}
        if (!meta || !body) throw new Error('The service sent no frame')
        const { method, msg_id: id } = meta
        if (meta.type === RpcMetaType.RESPONSE) this.answers.push({ line, method, body })
        else this.notices.push({ line, method, id, body })
      })
    }
    clients.push(this)
  }

  async send<Question>(
    method: string,
    receiver_id: number,
    write: (question: Question, writer: PbfWriter) => void,
    question: NoInfer<Question>,
    lines = this.lines,
  ) {
    const msg_id = `${this.uid}_${++this.#last}_${Date.now()}`
    for (const line of lines) {
      if (line.readyState === WebSocket.CONNECTING) await once(line, 'open')
      line.send(encodeFrame({ method, receiver_id, msg_id }, encode(write, question)))
    }
  }

  answered<Answer>(
    method: string,
    read: (reader: PbfReader) => Answer,
    copies = this.lines.length,
  ) {
    return vi.waitFor(() => {
      const found = this.answers.filter((answer) => answer.method === method)
      expect(found).toHaveLength(copies)
      this.answers.length = 0
      return found.map(({ body }) => decode(read, body))[0] as Answer
    })
  }

  async join(room_id: number) {
    const visit = textToBytes(`${this.uid}_${Math.random()}`)
    this.info = { ...this.info, room_id, session_id: 0, user_session_id: visit }
    const request = { base_info: this.info, mute_audio: true }
    await this.send(METHODS.join_channel, ROOMS, writeJoinChannelRequest, request)
    const answer = await this.answered(METHODS.join_channel, readJoinChannelResponse)
    this.info.session_id = answer.id
    return answer
  }

  /** Those of this method that came, on whichever line they were first. */
  heard<Notice>(method: string, read: (reader: PbfReader) => Notice): Notice[] {
    const found = this.notices.filter((notice) => notice.method === method)
    const ids = [...new Set(found.map(({ id }) => id))]
    return ids.map((id) =>
      decode(read, found.find((each) => each.id === id)?.body ?? new Uint8Array()),
    )
  }

  close() {
    for (const line of this.lines) line.terminate()
  }
}

const sign = (...parts: unknown[]) => createHash('md5').update(parts.join('')).digest('hex')

async function peopleIn(sid: number): Promise<number[]> {
  const { http } = await signedInClient(platform.addresses, lin)
  const path = '/japi/channel/pc/v3/second/secondChannelListExtInfo'
  const { data } = await http.get<{
    secondIdToExtInfoMap: Record<number, { topPeopleList?: { uid: number }[] }>
  }>(path, { params: { firstChannelId: HOME } })
  return data?.secondIdToExtInfoMap[sid]?.topPeopleList?.map(({ uid }) => uid) ?? []
}

test('the schedule names three agents to whoever signs, over HTTP and over a line', async () => {
  const { schedule_url, schedule_token } = platform.access.voice
  const request = { appid: 11, uid: lin, rid: FIRST, timestamp: 1_700_000_000, count: 3 }
  const token = sign(11, lin, FIRST, 1_700_000_000, schedule_token)
  const ask = async (signature: string) => {
    const body = JSON.stringify({ ...request, token: signature })
    const headers = { 'content-type': 'application/json', origin: 'https://app.zvpages.test' }
    return (await fetch(schedule_url, { method: 'POST', headers, body })).json()
  }
  const domains = agentPaths
    .slice(1)
    .map((path) => platform.addresses.main.replace('http', 'ws') + path)
  const gates = domains.map((domain, place) => ({
    stream_server_info: { server_id: streamServerIds[place] },
    signal_agent_info: { domain },
  }))
  expect(await ask(token)).toMatchObject({ result: 0, schedule_info: gates })
  const refusal = (await ask(token.replace(/./, 'x'))) as object
  expect(refusal).not.toHaveProperty('schedule_info')
  expect(refusal).not.toHaveProperty('result', 0)

  const client = new Client(lin, ['/ws'])
  const bytes = { ...request, token: textToBytes(token) }
  await client.send(METHODS.zvrtc_gate_list, 831000, writeZvrtcGateListRequest, bytes)
  const answer = await client.answered(METHODS.zvrtc_gate_list, readZvrtcGateListResponse)
  expect(answer).toMatchObject({ result: 0, schedule_info: gates })
})

test('a request on both lines is carried out once and answered on both', async () => {
  const [first, second] = [new Client(lin), new Client(ye)]
  expect((await second.join(FIRST)).user_infos).toEqual([{ user_id: xia }])
  const { result, id, user_infos } = await first.join(FIRST)
  expect({ result, user_infos }).toEqual({
    result: 0,
    user_infos: [{ user_id: xia }, { user_id: ye }],
  })
  expect(id).toBeGreaterThan(0)
  await vi.waitFor(() => expect(second.notices).toHaveLength(2))
  expect(second.heard(NOTICES.user_join_channel, readNotifyUserJoinChannel)).toMatchObject([
    {
      join_user_id: lin,
      // With it, anybody could end the visit.
      join_base_info: { user_id: lin, biz_type: 11, session_id: 0, user_session_id: undefined },
    },
  ])
  expect(new Set(second.notices.map(({ line }) => line)).size).toBe(2)
  expect(await peopleIn(FIRST)).toEqual([xia, ye, lin])

  await first.send(METHODS.unmute, ROOMS, writeUnmuteRequest, { base_info: first.info })
  expect(await first.answered(METHODS.unmute, readUnmuteResponse)).toEqual({ result: 0 })
  await vi.waitFor(() =>
    expect(second.heard(NOTICES.user_event, readNotifyUserEvent)).toEqual([
      { user_id: ye, room_id: FIRST, event_user_id: lin, type: 3 },
    ]),
  )

  const leave = { base_info: first.info }
  await first.send(METHODS.leave_channel, ROOMS, writeLeaveChannelRequest, leave)
  await vi.waitFor(async () => expect(await peopleIn(FIRST)).toEqual([xia, ye]))
})

test.each([
  ['a room for managers', OFFICE, '你没有权限访问该子频道'],
  ['a full room', FULL, '该语音子频道人数已满'],
  ['a text room', 7100002, '该子频道不是语音子频道'],
])('%s refuses who may not come in', async (_name, room, msg) => {
  const { result, srv_resp } = await new Client(ye).join(room)
  expect(result).toBe(10021)
  expect(JSON.parse(srv_resp)).toMatchObject({ msg })
})

test('a newer client ends the stay of the earlier one, which hears why', async () => {
  const earlier = new Client(lin, undefined, 'home_1700000000001')
  const why = async (did: string, from: number, to: number) => {
    await earlier.join(from)
    earlier.notices.length = 0
    const later = new Client(lin, undefined, did)
    await later.join(to)
    const kick = await vi.waitFor(() => {
      const [notice] = earlier.heard(NOTICES.kick_event, readKickEvent)
      if (notice) return notice
      throw new Error('No kick')
    })
    expect(kick.base_info).toMatchObject({ user_id: lin, room_id: from })
    // Late words of the first client change nothing.
    await earlier.send(METHODS.leave_channel, ROOMS, writeLeaveChannelRequest, {
      base_info: earlier.info,
    })
    await earlier.answered(METHODS.leave_channel, readUnmuteResponse)
    expect(await peopleIn(to)).toContain(lin)
    return kick.kt
  }
  expect(await why('home_1700000000002', FIRST, FIRST)).toBe(KickType.KT_REPEATED_JOIN)
  expect(await why('home_1700000000002', FIRST, SECOND)).toBe(KickType.KT_CHANNEL_SWITCH)
  expect(await why('work_1700000000002', FIRST, FIRST)).toBe(KickType.KT_DEVICE_CHANGE)

  await earlier.join(FIRST)
  earlier.notices.length = 0
  await earlier.join(SECOND)
  expect(earlier.heard(NOTICES.kick_event, readKickEvent)).toEqual([])
})

test('who was without a line for a moment hears what he has missed', async () => {
  const [listener, speaker] = [new Client(ye), new Client(lin)]
  await listener.join(FIRST)
  listener.close()
  await speaker.join(FIRST)
  await speaker.send(METHODS.unmute, ROOMS, writeUnmuteRequest, { base_info: speaker.info })
  await speaker.answered(METHODS.unmute, readUnmuteResponse)
  await orders.tellVoice(ye, 'vd_event', {})

  const back = new Client(ye)
  const sign = { base_info: listener.info }
  await back.send(METHODS.user_keepalive, ROOMS, writeUserKeepaliveMsg, sign)
  const { user_join_channel, user_event } = NOTICES
  await vi.waitFor(() =>
    expect(back.notices.filter(({ line }) => line === 0).map(({ method }) => method)).toEqual([
      user_join_channel,
      user_event,
    ]),
  )
})

test('whoever comes back after his visit has ended loses his lines, and so learns of it', async () => {
  const client = new Client(lin)
  const sign = (session_id: number) =>
    client.send(METHODS.user_keepalive, ROOMS, writeUserKeepaliveMsg, {
      base_info: { ...client.info, session_id },
    })
  // Without a visit there is nothing to learn.
  await sign(0)
  await client.answered(METHODS.user_keepalive, () => {})
  await sign(1)
  await vi.waitFor(() => {
    for (const line of client.lines) expect(line.readyState).toBe(WebSocket.CLOSED)
  })
})

/** What the platform answers this user who decides something about the second room. */
async function leader(uid: number) {
  const { http } = await signedInClient(platform.addresses, uid)
  const place = { firstChannelId: HOME, secondChannelId: SECOND }
  return async (path: string, fields: object = {}) => {
    const { error } = await http.post(`/japi/channel/pc/${path}`, { ...place, ...fields })
    return error
  }
}

test('without a seat, or muted, nobody opens his microphone, whatever his client does', async () => {
  const [owner, member] = [await leader(lin), await leader(ye)]
  const [other, speaker] = [new Client(lin), new Client(ye)]
  await other.join(SECOND)
  await speaker.join(SECOND)
  async function unmute() {
    await speaker.send(METHODS.unmute, ROOMS, writeUnmuteRequest, { base_info: speaker.info })
    return (await speaker.answered(METHODS.unmute, readUnmuteResponse)).result
  }
  const switches = () =>
    other.heard(NOTICES.user_event, readNotifyUserEvent).map(({ type }) => type === 3)

  // Who is there already keeps his microphone.
  expect(await owner('audio/manage/switchMode', { changeModeType: 2 })).toBe(0)
  expect(await unmute()).toBe(0)
  expect(await member('audio/mic/offMic')).toBe(0)
  await vi.waitFor(() => expect(switches()).toEqual([true, false]))
  expect(await unmute()).toBe(10008)
  expect(await member('audio/mic/applyMic')).toBe(0)
  expect(await member('audio/mic/agreeAll')).toBe(403)
  expect(await owner('audio/mic/agreeAll')).toBe(0)
  expect(await unmute()).toBe(0)

  // The seat was one of this visit.
  await speaker.join(SECOND)
  expect(await unmute()).toBe(10008)
  expect(await owner('audio/manage/inviteOnMic', { targetUid: ye })).toBe(0)
  expect(await member('audio/user/inviteStatus', { status: 1 })).toBe(0)
  expect(await member('audio/user/inviteStatus', { status: 1 })).toBe(400)
  expect(await unmute()).toBe(0)

  const { hashUid: targetHashUid } = await orders.account(ye)
  for (const [type, refusal] of [
    [1, 10007],
    [2, 10017],
  ]) {
    expect(await owner('second/member/audio/mute', { type, targetHashUid })).toBe(0)
    expect(await unmute()).toBe(refusal)
    expect(await owner('second/member/audio/unmute', { type, targetHashUid })).toBe(0)
    expect(await unmute()).toBe(0)
  }
})

test('a team owner leads his room alone, and nobody above him', async () => {
  const [owner, member] = [await leader(lin), await leader(ye)]
  const [first, second] = [new Client(lin), new Client(ye)]
  await first.join(SECOND)
  await second.join(SECOND)
  const target = async (uid: number) => (await orders.account(uid)).hashUid
  const mute = async (uid: number) => ({ type: 1, targetHashUid: await target(uid) })
  expect(await member('audio/manage/switchMode', { changeModeType: 2 })).toBe(403)
  expect(await owner('audio/manage/setTeamOwner', { toUid: ye, type: 1 })).toBe(0)
  expect(await member('audio/manage/switchMode', { changeModeType: 2 })).toBe(0)
  const elsewhere = { secondChannelId: FIRST, changeModeType: 2 }
  expect(await member('audio/manage/switchMode', elsewhere)).toBe(403)
  expect(await member('second/member/audio/mute', await mute(lin))).toBe(403)
  expect(await owner('second/member/audio/mute', await mute(ye))).toBe(0)

  expect(await owner('user/audioHangUp', { hashId: await target(ye) })).toBe(0)
  await vi.waitFor(() => {
    const [kick] = second.heard(NOTICES.kick_event, readKickEvent)
    expect(kick?.kt).toBe(KickType.KT_FORCE_USER)
  })
  expect(await peopleIn(SECOND)).toEqual([lin])
})

test('noise and floods stop nobody', async () => {
  const client = new Client(lin, ['/ws'])
  const [line] = client.lines as [WebSocket]
  const version = () => client.send(METHODS.version, streamServerIds[0] ?? 0, () => {}, {})
  await version()
  await client.answered(METHODS.version, readVersionResponse)
  const huge = encodeFrame({ method: METHODS.version, msg_id: 'x' }, undefined)
  new DataView(huge.buffer).setUint32(4, 4_000_000_000, true)
  const noise = Buffer.from('noise that is longer than the header of a frame')
  const meta = { method: METHODS.join_channel, receiver_id: ROOMS, msg_id: 'noise' }
  for (const bytes of [noise, huge, encodeFrame(meta, noise), 'text']) line.send(bytes)
  for (let count = 0; count < 10_000; count++) {
    const report = encode(writeReportLinkLogReq, { log: { log_info: 'x'.repeat(100) } })
    const report_id = { receiver_id: 807000, msg_id: `report-${count}` }
    line.send(encodeFrame({ method: METHODS.report_link_log, ...report_id }, report))
  }
  await version()
  expect(await client.answered(METHODS.version, readVersionResponse)).toEqual({ version: '1.0.0' })
})

test('tests delay, hold and refuse requests, stop agents and send notices', async () => {
  const client = new Client(lin)
  await orders.failWithError(METHODS.join_channel, 10003, '请重新进入')
  expect(await client.join(FIRST)).toMatchObject({ result: 10003 })
  const release = await orders.hold(METHODS.join_channel)
  const joined = client.join(FIRST)
  await vi.waitFor(async () => expect(await peopleIn(FIRST)).toContain(lin))
  expect(client.answers).toEqual([])
  await release()
  await joined

  await orders.tellVoice(lin, 'kick_event', { kt: KickType.KT_FORCE_USER })
  await vi.waitFor(() => expect(client.notices).toHaveLength(2))
  await orders.stopAgent(1, 60)
  const late = new Client(lin, agentPaths.slice(1, 2))
  await vi.waitFor(() => {
    for (const { lines } of [client, late]) expect(lines[0]?.readyState).toBe(WebSocket.CLOSED)
  })
  await orders.tellVoice(lin, 'kick_event', { kt: KickType.KT_FORCE_USER })
  await vi.waitFor(() => expect(client.notices).toHaveLength(3))
})
