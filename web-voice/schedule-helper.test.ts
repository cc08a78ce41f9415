/*
 * Runs the schedule helper against a stubbed `fetch` and a client whose schedule and version calls
 * answer at once. `overHttp` decides what the first way gives, `overSocket` what the second way
 * gives and which stream servers report a version. The tests follow the path from the signed
 * request over the fallback to the choice of a server. Time is faked because the timestamp is part
 * of the signature and because one test waits for the time limit.
 */
import { md5 } from 'js-md5'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import { Role, type ZvrtcGateListResponse } from '#common/voice/signalling/schema.js'
import { setVoiceServers, ZvrtcConfig } from './config'
import { LogReporterApi } from './log-reporter'
import { ScheduleHelper } from './schedule-helper'
import { RpcClient } from './signalling/rpc-client'

const servers = { websock_url: 'ws://voice.test/ws', schedule_url: 'http://voice.test/schedule' }
/**
 * In whole seconds, as the helper counts. Its first request carries this plus 1, the second plus
 * 2.
 */
const now = 1_700_000_000
const config = { app_id: 11, biz_type: 11, session_id: 0, room_id: 5, user_id: 7 }
const entry = (server_id: number) => ({ stream_server_info: { server_id } })
const good = { result: 0, schedule_info: [entry(1), entry(2), entry(3)], clientip: '10.0.0.1' }

beforeEach(() => {
  vi.useFakeTimers({ now: now * 1000 })
  // Set anew before each test, since the last test empties the token.
  setVoiceServers({ ...servers, schedule_token: 'secret' })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/**
 * Called inside the tests, once the clock is faked: the helper reads its starting timestamp when
 * it is made.
 */
const newHelper = () =>
  new ScheduleHelper({
    env: 'live',
    app_id: 11,
    user_id: '7',
    room_id: 5,
    biz_type: 11,
    client_info: {
      sdk_version: 'v',
      os: '',
      device: 'd',
      client_type: 4,
      nick_name: '林间小鹿',
      user_roomid: '5',
      role: Role.R_OWNER,
    },
    tracer_id: 't',
  })

/** What HTTP answers: JSON, a status, or nothing at all. */
function overHttp(reply: object | number | undefined) {
  const send = vi.fn(async (_url: string, { signal }: RequestInit) => {
    // `end` is the promise's reject function. With no reply the request therefore hangs until the
    // signal aborts, and then fails as a real `fetch` would.
    if (reply === undefined) await new Promise((_, end) => signal?.addEventListener('abort', end))
    return typeof reply === 'number' ? new Response('', { status: reply }) : Response.json(reply)
  })
  vi.stubGlobal('fetch', send)
  return { asked: () => JSON.parse(String(send.mock.calls[0]?.[1].body)), send }
}

/** A client over which the schedule gives all three servers, of which some answer. */
function overSocket(versions: Record<number, string>) {
  const probed: number[] = []
  const answer: ZvrtcGateListResponse = {
    result: 0,
    clientip: textToBytes('10.0.0.2'),
    schedule_info: [1, 2, 3].map((server_id) => ({
      stream_server_info: { server_id, domain: '' },
      signal_agent_info: undefined,
    })),
  }
  const get_schedule_result = vi.fn<RpcClient['get_schedule_result']>((_, cb) =>
    cb?.(answer, false),
  )
  // A real client, with just these methods replaced by ones that need no socket.
  const client = Object.assign(new RpcClient(), {
    get_schedule_result,
    builtin_version: ((server_id, _, cb) => {
      probed.push(server_id)
      // A server without an entry answers with an empty version and counts as timed out.
      const version = versions[server_id] ?? ''
      cb?.({ version }, version === '')
    }) satisfies RpcClient['builtin_version'],
    report_link_log: vi.fn(),
  })
  return { client, probed, get_schedule_result }
}

test('A signed request gives the servers', async () => {
  const { asked } = overHttp(good)
  const result = await newHelper().get_schedule_result()
  expect(result).toEqual({
    client_ip: '10.0.0.1',
    stream_server_id: 1,
    schedule_info: good.schedule_info,
  })
  // App 11, user 7 and room 5 are joined without separators to 1175, followed by the timestamp and
  // the secret. The ids go out as numbers although the user came as a text.
  expect(asked()).toMatchObject({
    uid: 7,
    rid: 5,
    timestamp: now + 1,
    token: md5(`1175${now + 1}secret`),
    count: 3,
    base_info: { client_info: { nick_name: '林间小鹿', user_roomid: 5, streamserver_id: 0 } },
  })
})

// Each reply is turned down at a different point: a result other than 0, an empty list, a first
// server with id 0, a text whose first letter has no `stream_server_info`, and a status that makes
// the request throw.
test.each([
  ['refuses', { ...good, result: 15 }],
  ['names no servers', { result: 0, schedule_info: [] }],
  ['names no first server', { ...good, schedule_info: [entry(0), entry(2)] }],
  ['answers nonsense', { schedule_info: 'none' }],
  ['fails', 500],
])('A schedule that %s over HTTP is asked over the socket', async (_, reply) => {
  overHttp(reply)
  // With no client set there is no second way, so the result is undefined.
  expect(await newHelper().get_schedule_result()).toBeUndefined()

  const { client, probed, get_schedule_result } = overSocket({ 2: '1.0' })
  const helper = newHelper()
  helper.set_websock_client(client)
  LogReporterApi.init(client, config)
  const result = await helper.get_schedule_result()
  expect(result).toMatchObject({ client_ip: '10.0.0.2', stream_server_id: 2 })
  // Server 1 has no version, server 2 has one, so server 3 isn't asked any more.
  expect(probed).toEqual([1, 2])
  const request = get_schedule_result.mock.calls[0]?.[0]
  const token = bytesToText(request?.token as Uint8Array)
  // The failed HTTP request of this helper took the timestamp now + 1, so the one over the socket
  // is signed with now + 2.
  expect([request?.timestamp, token]).toEqual([now + 2, md5(`1175${now + 2}secret`)])
  // The request is written to the log, but its token must not be readable there.
  expect(JSON.stringify(client.report_link_log.mock.calls)).not.toContain(token)
  LogReporterApi.stop(client)
})

test('Where no stream server answers, the first is taken', async () => {
  overHttp(good)
  // Version "0" counts as none, even though the server did answer in time.
  const { client, probed } = overSocket({ 3: '0' })
  const helper = newHelper()
  helper.set_websock_client(client)
  expect(await helper.get_schedule_result()).toMatchObject({ stream_server_id: 1 })
  expect(probed).toEqual([1, 2, 3])
})

test('A schedule that never answers counts as failed after a while', async () => {
  // Fake timers don't drive the real `AbortSignal.timeout`, so a version built on `setTimeout`
  // stands in.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((time) => {
    const limit = new AbortController()
    setTimeout(() => limit.abort(), time)
    return limit.signal
  })
  overHttp(undefined)
  const ended = vi.fn()
  newHelper().get_schedule_result().then(ended)
  // The asynchronous form also lets promise callbacks run, without which `ended` couldn't be
  // called in time for the check.
  await vi.advanceTimersByTimeAsync(4999)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(ended).toHaveBeenCalledWith(undefined)
})

test('Without a secret nobody is asked, and the console names the setting', async () => {
  const { send } = overHttp(good)
  const complain = vi.spyOn(console, 'error').mockReturnValue()
  ZvrtcConfig.schedule_token = ''
  const { client, get_schedule_result } = overSocket({})
  const helper = newHelper()
  expect(await helper.get_schedule_result()).toBeUndefined()
  helper.set_websock_client(client)
  // Asked directly, the way over the socket checks for the secret as well.
  expect(await helper.get_schedule_result_by_rpc()).toBeUndefined()
  expect(send).not.toHaveBeenCalled()
  expect(get_schedule_result).not.toHaveBeenCalled()
  expect(complain.mock.calls.join()).toContain('VOICE_SCHEDULE_SECRET')
})
