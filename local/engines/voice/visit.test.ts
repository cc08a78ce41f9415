import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { METHODS } from '#common/voice/signalling/methods'
import { ROOM, startService } from '../../../web-voice/manager/test-service'
import type { EngineLink } from './messages'
import { Visit } from './visit'

const { microphone } = vi.hoisted(() => ({
  microphone: { state: 'fine' as 'fine' | 'refused' | 'broken' },
}))
vi.mock('./microphone', () => ({
  Microphone: class {
    constructor(private readonly hasEnded: () => void) {}
    async capture(wanted?: object) {
      if (wanted && microphone.state === 'refused') throw new Error('refused')
      if (wanted && microphone.state === 'broken') setTimeout(this.hasEnded, 10)
    }
  },
}))

/** Finds a way to the service at once. No sound ever takes it. */
class TestLine {
  onicecandidate = (_: object) => {}
  addTransceiver() {}
  close() {}
  createOffer = async () => ({ type: 'offer', sdp: '' })
  async setLocalDescription() {
    const candidate = { candidate: 'candidate:1', sdpMid: '0', sdpMLineIndex: 0 }
    setTimeout(() => this.onicecandidate({ candidate }))
  }
}

const servers = {
  websock_url: 'ws://default',
  schedule_url: 'http://voice.test/schedule',
  schedule_token: 'secret',
}

/** Somebody in a room where one other speaks, and all that he is told of the connection. */
async function enter(late: { [method: string]: number } = {}, devices?: string[]) {
  const service = startService()
  Object.assign(service.late, late)
  service.devices = devices ?? service.devices
  const told: string[] = []
  const room = String(ROOM)
  const ids = { appId: '11', bizType: 11, tracerId: 't', uid: '7', channelId: room, roomId: room }
  const tell: EngineLink['tell'] = (name, ..._values) => void told.push(name)
  const visit = new Visit({ servers, ...ids, nickName: '' }, tell)
  visit.join()
  await vi.advanceTimersByTimeAsync(100)
  expect(told).toContain('on_join_channel_success')
  return { service, visit, told }
}

const losses = (told: string[]) => told.filter((name) => name === 'on_connection_lost').length

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  vi.stubGlobal('RTCPeerConnection', TestLine)
  microphone.state = 'fine'
  vi.spyOn(console, 'log').mockReturnValue()
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const { mute, subscribe_stream, unmute } = METHODS

test.each([
  [subscribe_stream, 2, 0],
  [subscribe_stream, 3, 1],
  [unmute, 2, 0],
  [unmute, 3, 1],
])('Where %s is answered late %i times, %i connections are lost', async (method, late, lost) => {
  const { service, visit, told } = await enter({ [method]: late })
  visit.mute(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(service.count(method)).toBe(3)
  expect(losses(told)).toBe(lost)
})

test('A speaker who has left before anybody heard him ends no connection', async () => {
  const { service, told } = await enter({ [subscribe_stream]: 3 })
  await vi.advanceTimersByTimeAsync(8000)
  expect(service.count(subscribe_stream)).toBe(3)
  service.endSpeaking()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(losses(told)).toBe(0)
})

test.each([
  ['fine', 0],
  ['refused', 1],
  ['broken', 1],
] as const)('Whoever opens a %s microphone is muted again %i times', async (state, mutes) => {
  microphone.state = state
  const { service, visit } = await enter()
  visit.publish(true)
  visit.muteLocally(false)
  visit.mute(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(service.count(mute)).toBe(mutes)
})

test('Whoever has no loudspeaker yet listens all the same', async () => {
  const { service } = await enter({}, ['audioinput'])
  expect(service.count(subscribe_stream)).toBe(1)
})

test('A speaker who is announced twice is asked for once', async () => {
  const { service } = await enter()
  service.endSpeaking()
  service.beginSpeaking()
  service.beginSpeaking()
  await vi.advanceTimersByTimeAsync(100)
  expect(service.count(subscribe_stream)).toBe(2)
})

test('Whoever hears nobody learns that the service is out of reach', async () => {
  const { service, told } = await enter()
  service.stop()
  await vi.advanceTimersByTimeAsync(14_000)
  expect(losses(told)).toBe(1)
})
