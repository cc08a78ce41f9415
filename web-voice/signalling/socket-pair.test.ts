/*
 * Drives the socket pair through openings, failures and closings without a network or real
 * waiting. `TestSocket` replaces the global `WebSocket` and records each instance, fake timers
 * stand for the reconnect delay, and `connect` logs the pair's events in order. The tests then
 * compare that log and the sequence of opened addresses with what the schedule should give.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type SocketPairEvents, WebSocketImpl } from './socket-pair'
import { TestSocket } from './test-sockets'

beforeEach(() => {
  vi.useFakeTimers()
  TestSocket.use()
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function connect(...urls: string[]) {
  const pair = new WebSocketImpl(urls.map((url) => `ws://${url}`))
  const events: string[] = []
  const names = ['open', 'reopen', 'error', 'closed'] satisfies (keyof SocketPairEvents)[]
  for (const name of names) pair.addEventListener(name, () => events.push(name))
  pair.addEventListener('signalagent1_success_idx', (index) => events.push(`1 on ${index}`))
  pair.addEventListener('signalagent2_success_idx', (index) => events.push(`2 on ${index}`))
  pair.connect()
  return { pair, events }
}

const urls = () => TestSocket.all.map(({ url }) => url.slice(5)).join('')
/**
 * Counts from the oldest socket, or from the newest if negative: after a round of reconnecting, -2
 * belongs to socket 1 and -1 to socket 2.
 */
const socket = (place: number) => TestSocket.all.at(place) as TestSocket

test('Each address is tried once, then every socket keeps to its own', () => {
  const { pair, events } = connect('a', 'b', 'c', 'd')
  expect(urls()).toBe('ab')
  socket(1).onopen()
  socket(0).onopen()
  expect(events).toEqual(['2 on 1', 'open', '1 on 0'])

  // While untried addresses remain, a replacement opens at once, so no timer has to advance here.
  socket(1).end()
  expect(urls()).toBe('abc')
  socket(0).fail()
  expect(urls()).toBe('abcd')
  socket(2).onopen()
  expect(events.slice(3)).toEqual(['2 on 2', 'reopen'])

  socket(3).fail()
  socket(2).end()
  vi.advanceTimersByTime(1999)
  expect(urls()).toBe('abcd')
  vi.advanceTimersByTime(1)
  // The list is used up, so after 2000 ms socket 1 goes back to `a` and socket 2 to `b`, not to
  // `d` and `c`.
  expect(urls()).toBe('abcdab')

  socket(4).end()
  pair.close()
  expect(socket(5).isClosed).toBe(true)
  vi.advanceTimersByTime(10_000)
  expect(urls()).toBe('abcdab')
})

test('A frame goes out on both sockets, or on the first that is open', () => {
  const { pair } = connect('a', 'b')
  const [frame1, frame2] = [new Uint8Array([1]), new Uint8Array([2])]
  pair.send(frame1, frame2, true)
  socket(1).onopen()
  pair.send(frame1, frame2, true)
  pair.send(frame1, frame2, false)
  // The first send found no open socket and is lost, not queued. The other two both fell to socket
  // 2.
  expect([socket(0).sent, socket(1).sent]).toEqual([[], [frame2, frame2]])
  socket(0).onopen()
  pair.send(frame1, frame2, true)
  pair.send(frame1, frame2, false)
  expect([socket(0).sent, socket(1).sent]).toEqual([
    [frame1, frame1],
    [frame2, frame2, frame2],
  ])
})

/** Ends the newest connection again and again, each time after it was open. */
function endOften(times: number, place = -1) {
  for (let time = 0; time < times; time++) {
    socket(place).onopen()
    socket(place).end()
    vi.advanceTimersByTime(2000)
  }
}

test('A connection that never lasts is given up', () => {
  const { events } = connect('a')
  endOften(10)
  // Opening does not reset the count: ten reconnects after the first attempt make eleven sockets,
  // and the eleventh end exceeds the limit.
  expect(urls()).toBe('a'.repeat(11))
  expect(events).not.toContain('closed')
  endOften(1)
  expect(events.at(-1)).toBe('closed')
  vi.advanceTimersByTime(10_000)
  expect(urls()).toBe('a'.repeat(11))
})

test('Where nobody answers, the attempts end', () => {
  const { events } = connect('a', 'b')
  for (let time = 0; time < 4; time++) {
    socket(-2).fail()
    socket(-1).fail()
    vi.advanceTimersByTime(2000)
  }
  // Errors at counts 0 to 3 are only logged. The fifth attempt fails at count 4, and then the
  // other socket is past the limit too.
  expect(events).toEqual([])
  socket(-2).fail()
  expect(events).toEqual(['error'])
  socket(-1).end()
  vi.advanceTimersByTime(10_000)
  expect(events).toEqual(['error'])
  expect(urls()).toBe('ab'.repeat(5))
})

test('The end of a socket that outlived the failure is told', () => {
  const { events } = connect('a', 'b')
  for (let time = 0; time < 4; time++) {
    for (const place of [-2, -1]) socket(place).onopen()
    for (const place of [-2, -1]) socket(place).end()
    vi.advanceTimersByTime(2000)
  }
  socket(-1).onopen()
  // Socket 2 is open but its count is also 4, so the failure is told while it still carries
  // traffic.
  socket(-2).fail()
  expect(events.at(-1)).toBe('error')
  socket(-1).end()
  expect(events.at(-1)).toBe('closed')
})

test('What is no address counts as one where nobody answers', () => {
  const pair = new WebSocketImpl(['nowhere', 'ws://b', 'ws://c'])
  pair.connect()
  // The constructor throws before the socket is recorded, and the pair reports the failure from a
  // zero timeout. Only then does `c` follow.
  vi.advanceTimersByTime(1)
  expect(urls()).toBe('bc')
})
