import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { METHODS } from '#common/voice/signalling/methods'
import { setVoiceServers } from '../config'
import type { ZvrtcConnection } from '../media/connection'
import { RuvovOrorarApi } from '../ruvov-ororar-api'
import { TestSocket } from '../signalling/test-sockets'
import type { ClientEvents } from './events'
import { gates, ROOM, SPEAKER, startService } from './test-service'

const USER = 7
const AUDIO_CHANNEL = 11
const REMOTE_CONTROL = 13

/** A client that joins as soon as it can, and all that it is told. */
function visit(biz_type = AUDIO_CHANNEL) {
  const told: string[] = []
  let leaveAt = ''
  const client = new RuvovOrorarApi()
  const hear = (what: string) => {
    told.push(what)
    if (what === leaveAt) client.leave()
  }
  client.createClient()
  const events: (keyof ClientEvents)[] = [
    'send-delay',
    'audio-device-detect',
    'stream-added',
    'set-audio-mode-result',
    'speaker-users',
    'speaker-status',
    'websock-closed',
  ]
  for (const event of events) client.on(event, () => hear(event))
  const failure = ({ err_code, err_msg }: { err_code: number; err_msg: string }) =>
    hear(`failure ${err_code} ${err_msg}`)
  const joined = () => hear('joined')
  const begin = () =>
    client.init(
      11,
      biz_type,
      't',
      USER,
      ROOM,
      ROOM,
      () => {
        hear('ready')
        client.join('', ROOM, String(USER), joined, failure)
      },
      failure,
    )
  const leaveWhenTold = (event: string) => {
    leaveAt = event
  }
  return { client, told, begin, leaveWhenTold }
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  const schedule_url = 'http://voice.test/schedule'
  setVoiceServers({ websock_url: 'ws://default', schedule_url, schedule_token: 'secret' })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const ALL = ['send-delay', 'ready', 'audio-device-detect', 'joined', 'stream-added']

test.each([...ALL, ...Array.from({ length: 20 }, (_, time) => time)])(
  'Whoever leaves at %s is in no room, keeps no socket open and hears no more',
  async (moment) => {
    const service = startService()
    const { client, told, begin, leaveWhenTold } = visit()
    if (typeof moment === 'string') leaveWhenTold(moment)
    else setTimeout(() => client.leave(), moment)
    begin()
    await vi.advanceTimersByTimeAsync(typeof moment === 'string' ? 20 : moment)
    const toldBefore = [...told]
    await vi.advanceTimersByTimeAsync(20_000)
    expect(told).toEqual(toldBefore)
    expect(told).toContain('speaker-status')
    expect(service.visits.size).toBe(0)
    expect(TestSocket.all.filter((socket) => !socket.isClosed)).toEqual([])
    expect(vi.getTimerCount()).toBe(0)
  },
)

test.each([
  ['two agents', gates('ws://a', 'ws://b'), ['ws://a', 'ws://b']],
  ['one agent and two gaps', gates('', 'ws://b', ''), ['ws://b', 'ws://default']],
  ['gaps alone', gates('', '', ''), ['ws://default']],
  ['no schedule', { result: 1 }, ['ws://default']],
])('%s: connects to what there is', async (_name, schedule, urls) => {
  const service = startService()
  service.schedule = schedule
  const { told, begin } = visit()
  begin()
  await vi.advanceTimersByTimeAsync(50)
  expect(TestSocket.all.map(({ url }) => url)).toEqual(urls)
  expect(told).toContain('stream-added')
  expect(told.includes('send-delay')).toBe(urls.length > 1)
  const isAskedOverSocket = service.asked.includes(METHODS.zvrtc_gate_list)
  expect(isAskedOverSocket).toBe(!('schedule_info' in schedule))
})

test.each([
  ['a refusal in the service’s words', AUDIO_CHANNEL, [10021], 'failure 10021 {"msg":"满了"}', 1],
  ['any other refusal', AUDIO_CHANNEL, [10003], 'failure 4 JOIN_CHANNEL_FAILED', 1],
  ['an earlier visit that ends', REMOTE_CONTROL, [10003, 10003, 10003], 'joined', 4],
  ['one that does not', REMOTE_CONTROL, Array(4).fill(10003), 'failure 4 JOIN_CHANNEL_FAILED', 4],
])('A join meets %s', async (_name, biz_type, results, outcome, attempts) => {
  const service = startService()
  service.joinResults = results
  const { told, begin } = visit(biz_type)
  begin()
  await vi.advanceTimersByTimeAsync(1000)
  expect(told).toContain(outcome)
  expect(service.count(METHODS.join_channel)).toBe(attempts)
  expect(service.count(METHODS.leave_channel)).toBe(attempts - 1)
  expect(TestSocket.all.filter(({ isClosed }) => isClosed)).toEqual([])
})

test('A leave still names the signal agents in use', async () => {
  const service = startService()
  const { client, begin } = visit()
  begin()
  await vi.advanceTimersByTimeAsync(50)
  client.leave()
  await vi.advanceTimersByTimeAsync(50)
  expect(service.leaves).toEqual([[201, 202]])
})

test('The end of a remote control reaches those who were controlled, and no command follows', async () => {
  const service = startService()
  const { client, begin } = visit(REMOTE_CONTROL)
  begin()
  await vi.advanceTimersByTimeAsync(50)
  client.client?.state.subscribed_stream_list_set.add('screen')
  client.leave()
  client.sendRemoteCommand('up')
  await vi.advanceTimersByTimeAsync(1000)
  expect(service.broadcasts).toEqual([[SPEAKER]])
  expect(vi.getTimerCount()).toBe(0)
})

test('An audio channel has one stream of the user, and a new one once that has ended', async () => {
  startService()
  const { client, begin } = visit()
  begin()
  await vi.advanceTimersByTimeAsync(50)
  const create = () => client.createStream({ audio: true, video: false })
  const stream = create()
  expect(create()).toBe(stream)
  stream.stop()
  expect(create()).not.toBe(stream)
})

test('Nobody is told of a speaker who has left before the answer to the join came', async () => {
  const service = startService()
  const { told, begin } = visit()
  begin()
  for (let time = 0; time < 50 && !service.visits.size; time++) {
    await vi.advanceTimersByTimeAsync(1)
  }
  service.endSpeaking()
  await vi.advanceTimersByTimeAsync(50)
  expect(told).toContain('joined')
  expect(told).not.toContain('stream-added')
})

test('Without an id nothing is sent', async () => {
  startService()
  const failure = vi.fn()
  const client = new RuvovOrorarApi()
  client.createClient()
  client.init(11, AUDIO_CHANNEL, 't', 0, ROOM, ROOM, undefined, failure)
  await vi.advanceTimersByTimeAsync(50)
  const error = { err_code: 8, err_msg: 'INVALID_PARAM', err_info: 'SDK初始化参数错误' }
  expect(failure.mock.calls).toEqual([[error]])
  expect(TestSocket.all).toEqual([])
})

/** The user's own connection, which sends sound all the time. */
function soundingConnection() {
  let bytesSent = 0
  const getStats = async () => {
    bytesSent += 20_000
    const report = { type: 'outbound-rtp', kind: 'audio', bytesSent, timestamp: Date.now() }
    return new Map([['sound', report]])
  }
  return {
    get_peer_connection: () => ({ getStats }),
    get_media_stream: () => null,
    get_is_publisher_flag: () => true,
    get_info: () => undefined,
    get_stream_id: () => 'own',
  } as unknown as ZvrtcConnection
}

test('A visit gives signs of life, and tells each minute how it sounds', async () => {
  const service = startService()
  const { client, begin } = visit()
  begin()
  await vi.advanceTimersByTimeAsync(20)
  client.client?.state.peer_connection_map.set('own', soundingConnection())
  await vi.advanceTimersByTimeAsync(121_000)
  expect(service.count(METHODS.user_keepalive)).toBe(8)
  expect(service.count(METHODS.report_sdk_data)).toBe(2)
  TestSocket.all[0]?.end()
  await vi.advanceTimersByTimeAsync(10)
  expect(service.count(METHODS.user_keepalive)).toBe(9)
})
