/*
 * Drives the RPC client over two fake sockets and reads the frames it sends. `connect` gives each
 * test an open client together with helpers that answer the last request or send a notice, on both
 * sockets. Since everything thus arrives twice, the tests can show that a caller hears it once.
 * The others cover the choice of receiver and socket, requests that run out, unreadable data and
 * what still gets through while leaving. The clock is faked, as message ids and time limits depend
 * on it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { decode, encode, textToBytes } from '#common/voice/signalling/codec'
import { decodeFrame, encodeFrame } from '#common/voice/signalling/frame'
import { METHODS, NOTICES } from '#common/voice/signalling/methods'
import {
  RpcMetaType,
  readMuteRequest,
  writeLeaveChannelResponse,
  writeMuteResponse,
  writeNotifyUserLeaveChannel,
} from '#common/voice/signalling/schema.js'
import { RpcClient } from './rpc-client'
import { TestSocket } from './test-sockets'

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  TestSocket.use()
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function connect() {
  const client = new RpcClient()
  const nothing = () => {}
  const callbacks = { open: nothing, failed: nothing, reopen: nothing, closed: nothing }
  client.init(1234, ['ws://a', 'ws://b'], callbacks)
  const sockets = [...TestSocket.all]
  // The fake sockets don't open by themselves; until this call the client has no open connection.
  for (const socket of sockets) socket.onopen()
  /** What each socket sent last. */
  const lastMetas = () =>
    sockets.map(({ sent }) => decodeFrame(sent.at(-1) ?? new Uint8Array())?.meta)
  return {
    client,
    sockets,
    lastMetas,
    /** Answers the last request, on both sockets. */
    answer(body: Uint8Array) {
      // The first socket is enough to look at, as both carry the same request under the same
      // message id.
      const { msg_id = '', method = '' } = lastMetas()[0] ?? {}
      const frame = encodeFrame({ type: RpcMetaType.RESPONSE, msg_id, method }, body)
      for (const socket of sockets) socket.receive(frame)
    },
    // The caller picks the message id, so a test can send the same notice again as a late copy.
    notify(msg_id: string, body: Uint8Array) {
      const frame = encodeFrame({ msg_id, method: NOTICES.user_leave_channel }, body)
      for (const socket of sockets) socket.receive(frame)
    },
  }
}

/**
 * Not 0, so that it can't be confused with the result of a request that ran out.
 */
const refused = encode(writeMuteResponse, { result: 5 })

test('A request names its receiver and is answered once', () => {
  const { client, sockets, lastMetas, answer } = connect()
  const told = vi.fn()
  client.set_biz_type(11)
  client.init_attach_info(textToBytes('room'))
  client.mute({ stream_id: 's' }, told)
  const common = {
    type: RpcMetaType.REQUEST,
    receiver_id: 2050000,
    client_type: 'web',
    client_ver: 'webversion-beta-v1',
    send_type: 1,
    method: METHODS.mute,
    attach_info: textToBytes('room'),
    msg_id: '1234_98766_2050000_1700000000000',
  }
  // Both copies share the message id, but each takes a sequence number of its own. The next
  // request therefore goes on with 197532.
  expect(lastMetas()).toEqual([
    { ...common, sequence_id: 197530 },
    { ...common, sequence_id: 197531 },
  ])
  const body = decodeFrame(sockets[0]?.sent[0] ?? new Uint8Array())?.body ?? new Uint8Array()
  expect(decode(readMuteRequest, body).stream_id).toBe('s')

  answer(refused)
  expect(told.mock.calls).toEqual([[{ result: 5 }, false]])

  // The receiver follows from the business type, so the same method now goes to another one.
  client.set_biz_type(8)
  client.mute({})
  expect(lastMetas()[0]).toMatchObject({ receiver_id: 434000, sequence_id: 197532 })
  // Here the caller names the receiver himself, and the business type doesn't matter.
  client.unpublish_stream(77, {})
  expect(lastMetas()[0]).toMatchObject({ receiver_id: 77, send_type: 4 })
})

test('A report takes one socket', () => {
  const { client, sockets } = connect()
  client.report_link_log({})
  expect(sockets.map(({ sent }) => sent.length)).toEqual([1, 0])
  // Once the first socket has ended, the report moves to the second; its earlier one isn't sent
  // again.
  sockets[0]?.end()
  client.report_link_log({})
  expect(sockets.map(({ sent }) => sent.length)).toEqual([1, 1])
})

test('Requests that nobody answers run out one after the other', () => {
  const { client } = connect()
  const ends: string[] = []
  const since = Date.now()
  // The requests start half a second late, so the first runs out 3500 milliseconds after it was
  // sent. The others follow at steps of 2000, although all three were sent at the same moment.
  vi.advanceTimersByTime(500)
  for (const id of [1, 2, 3]) {
    client.mute({}, ({ result }, isTimeout) => {
      ends.push(`${id} after ${Date.now() - since}: ${result} ${isTimeout}`)
    })
  }
  // Sent without a callback, so nobody is told of its end.
  client.user_keepalive({})
  vi.advanceTimersByTime(20_000)
  expect(ends).toEqual(['1 after 4000: 0 true', '2 after 6000: 0 true', '3 after 8000: 0 true'])
})

test('Noise is neither an answer nor a notice, and a later copy counts', () => {
  const { client, sockets, answer, notify } = connect()
  const told = vi.fn()
  const left = vi.fn()
  client.register_on_user_leave_cb(left)
  client.mute({}, told)
  const noise = new Uint8Array([0x0a, 0xff, 0xff])
  // Noise comes first as a whole frame, then as the body of well-formed frames, once for an answer
  // and once for a notice.
  for (const socket of sockets) socket.receive(noise)
  answer(noise)
  notify('n0', noise)
  expect([told, left].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
  // The unreadable answer must not have used up the request, or this good one would find nobody
  // waiting.
  answer(refused)
  expect(told).toHaveBeenCalledOnce()
})

test('A notice is told once, also when its copy is late', () => {
  const { client, notify } = connect()
  const left = vi.fn()
  client.register_on_user_leave_cb(left)
  const body = encode(writeNotifyUserLeaveChannel, { leave_user_id: 7 })
  notify('n1', body)
  // The client has to remember the id of a notice for at least this long to recognise the copy.
  vi.advanceTimersByTime(50_000)
  notify('n1', body)
  expect(left.mock.calls).toEqual([[{ leave_user_id: 7, base_info: undefined }]])
})

test('Whoever leaves hears only what belongs to that', () => {
  const { client, answer, notify, lastMetas } = connect()
  const told = vi.fn()
  client.register_on_user_leave_cb(told)
  // From here on answers to ordinary requests and notices are dropped, while the answer to
  // `leave_channel` still comes through.
  client.set_read_close()
  client.mute({}, told)
  answer(refused)
  notify('n1', encode(writeNotifyUserLeaveChannel, { leave_user_id: 7 }))
  expect(told).not.toHaveBeenCalled()
  client.leave_channel({}, told)
  expect(lastMetas()[0]?.method).toBe(METHODS.leave_channel)
  answer(encode(writeLeaveChannelResponse, {}))
  expect(told).toHaveBeenCalledOnce()

  client.mute({}, told)
  client.close()
  // Long enough for a request to run out, yet after `close` the callback isn't called for that
  // either.
  vi.advanceTimersByTime(20_000)
  expect(told).toHaveBeenCalledOnce()
})
