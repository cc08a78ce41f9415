import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RtcBusEvent } from '#common/ipc/voice'
import type { AudioDevice } from './audio-devices'
import { ZvRTCMiddleware } from './zv-rtc-middleware'

const lin = 1001
const ye = 1002

const device = (kind: MediaDeviceKind, groupId: string, deviceId = groupId): AudioDevice => ({
  deviceId,
  groupId,
  label: `${groupId} ${kind}`,
  kind,
})
const microphone = (...ids: [group: string, id?: string]) => device('audioinput', ...ids)
const speaker = device('audiooutput', 'speaker', 'default')

/** The host's end: a channel answers what stands in `answers`, or does not answer yet. */
function openMiddleware() {
  const asked: unknown[][] = []
  const answers: Record<string, unknown> = { RTC_CHECK_IS_CONNECTING: true }
  const hearers: ((event: object, payload: RtcBusEvent) => void)[] = []
  vi.stubGlobal('hostChannel', {
    environment: { config: { RTC_ENV: 'Online' } },
    on: (_channel: string, hear: (typeof hearers)[number]) => void hearers.push(hear),
    send() {},
    async invoke(...request: [channel: string]) {
      asked.push(request)
      return { ok: true, value: await answers[request[0]] }
    },
  })
  const devices: AudioDevice[] = [microphone('built-in', 'default'), speaker]
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => devices })
  vi.stubGlobal('navigator', { mediaDevices })
  const middleware = new ZvRTCMiddleware()
  const heard: unknown[][] = []
  const tell = <Name extends RtcBusEvent['eventName']>(
    eventName: Name,
    payload: Extract<RtcBusEvent, { eventName: Name }>['payload'],
  ) => {
    for (const hear of hearers) hear({}, { eventName, payload } as RtcBusEvent)
    return heard.splice(0)
  }
  return {
    middleware,
    answers,
    tell,
    heard: () => heard.splice(0),
    asked: () => asked.splice(0),
    hear(...names: Parameters<ZvRTCMiddleware['on']>[0][]) {
      for (const name of names) middleware.on(name, (payload) => heard.push([name, payload]))
    },
    async plug(...present: AudioDevice[]) {
      devices.splice(0, devices.length, ...present)
      mediaDevices.dispatchEvent(new Event('devicechange'))
      await vi.advanceTimersByTimeAsync(0)
      return heard.splice(0)
    },
  }
}

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const joining = { channelId: 5, userId: lin, joinMode: 1 }

test('tells who speaks, and of the user’s own silence a second after it began', async () => {
  const { middleware, tell, hear, heard } = openMiddleware()
  await middleware.joinChannel(joining)
  hear('speaker-status', 'speaker-users')
  tell('onAudioRemoteNetDelay', { [ye]: 40 })
  const yeSpeaks = { uid: ye, volume: 20, receive_rtt: 40 }
  expect(tell('onAudioMixVolumes', { [lin]: 30, [ye]: 20 })).toEqual([
    ['speaker-status', { status: 3, volume: 30 }],
    ['speaker-users', { remote_speaker_users_list: [{ uid: lin, volume: 30 }, yeSpeaks] }],
  ])
  expect(tell('onAudioMixVolumes', { [lin]: 30, [ye]: 20 })).toEqual([])
  expect(tell('onAudioMixVolumes', { [lin]: 10 })).toEqual([
    ['speaker-status', { status: 1, volume: 10 }],
    ['speaker-users', { remote_speaker_users_list: [] }],
  ])

  tell('onAudioMixVolumes', { [lin]: 0, [ye]: 20 })
  await pass(600)
  expect(tell('onAudioMixVolumes', { [lin]: 0, [ye]: 21 })).toHaveLength(1)
  await pass(400)
  expect(heard()).toEqual([['speaker-status', { status: 1, volume: 0 }]])

  tell('onAudioMixVolumes', { [lin]: 30 })
  tell('onAudioMixVolumes', { [lin]: 0 })
  tell('onAudioMixVolumes', { [lin]: 31 })
  await pass(1000)
  expect(heard()).toEqual([])

  tell('on_mute_audio_resp', { isMute: true, state: 0 })
  expect(tell('onAudioMixVolumes', { [lin]: 32 })[0]).toEqual([
    'speaker-status',
    { status: 2, volume: 32 },
  ])
})

test('reports the delay every 2 s, and a silent microphone after 30 s', async () => {
  const { middleware, answers, tell, hear, heard } = openMiddleware()
  hear('send-delay', 'audio-input-detect-result', 'unmute-voice-response')
  answers.RTC_JOIN_CHANNEL = { err_code: 0 }
  await middleware.joinChannel(joining)
  const delay = (status: number, send_rtt: number) => ['send-delay', { status, send_rtt }]
  expect(heard()).toEqual([delay(0, 0)])

  tell('on_join_channel_success', { channel: '5', uid: String(lin) })
  tell('onAudioRemoteNetDelay', { [lin]: 35 })
  await pass(2000)
  expect(heard()).toEqual([delay(0, 35)])
  tell('onAudioRemoteNetDelay', { [lin]: -1 })
  await pass(2000)
  expect(heard()).toEqual([delay(-1, -1)])

  const msg = '{"error":0}'
  expect(tell('on_mute_audio_resp', { isMute: false, state: 0, msg })).toEqual([
    ['unmute-voice-response', { result: 0, response: msg }],
  ])
  await pass(30_000)
  expect(heard()).toContainEqual(['audio-input-detect-result', { status: false }])
  tell('on_mute_audio_resp', { isMute: false, state: 0 })
  middleware.leaveChannel('用户点击退出')
  await pass(30_000)
  expect(heard()).toEqual([])
})

test('a device that is plugged in is used; another one that is unplugged changes nothing', async () => {
  const { middleware, hear, plug, asked } = openMiddleware()
  hear('audio-input-device-change', 'audio-input-device-disable', 'audio-device-detect')
  const builtIn = microphone('built-in', 'default')
  const headset = microphone('headset')
  const camera = microphone('camera')
  await middleware.setInputDevice('default')
  const found = ['audio-device-detect', { audioinput_found: true, audiooutput_found: true }]
  const change = (currentDeviceInfo: unknown, isSwitched: boolean, isMoved = false) => [
    'audio-input-device-change',
    expect.objectContaining({ currentDeviceInfo, isSwitched, isMoved }),
  ]
  expect(await plug(builtIn, headset, speaker)).toEqual([change(headset, true), found])
  expect(await plug(builtIn, headset, camera, speaker)).toEqual([change(camera, true), found])
  await middleware.setInputDevice('headset')
  expect(await plug(builtIn, headset, speaker)).toEqual([change(headset, false), found])
  expect(await plug(builtIn, headset, speaker)).toEqual([found])
  asked()
  expect(await plug(builtIn, speaker)).toEqual([change(builtIn, true), found])
  expect(asked()[0]).toEqual(['RTC_SET_DEFAULT_INPUT_DEVICE'])
  const desk = microphone('desk')
  await plug(builtIn, desk, speaker)
  await middleware.setInputDevice('default')
  // The user chooses another default device in his system.
  const moved = microphone('desk', 'default')
  expect(await plug(moved, microphone('built-in'), speaker)).toEqual([
    change(moved, true, true),
    found,
  ])
  expect(await plug(speaker)).toEqual([
    change(undefined, true),
    ['audio-input-device-disable', true],
    ['audio-device-detect', { audioinput_found: false, audiooutput_found: true }],
  ])
})

test('the microphone ends as it was wished last, however requests and answers meet', async () => {
  const { middleware, answers, tell, hear, heard, asked } = openMiddleware()
  hear('mute-voice-response', 'unmute-voice-response')
  const sent = async () => {
    await pass(0)
    return asked().flat()
  }
  answers.RTC_MUTE_VOICE = true
  answers.RTC_UNMUTE_VOICE = true

  middleware.unMouteVoice()
  middleware.muteVoice()
  expect(await sent()).toEqual(['RTC_UNMUTE_VOICE'])
  tell('on_mute_audio_resp', { isMute: true, state: 0 })
  expect(await sent()).toEqual([])
  tell('on_mute_audio_resp', { isMute: false, state: 0 })
  middleware.unMouteVoice()
  middleware.muteVoice()
  expect(await sent()).toEqual(['RTC_MUTE_VOICE'])
  tell('on_mute_audio_resp', { isMute: true, state: 0 })
  expect(await sent()).toEqual(['RTC_MUTE_VOICE'])

  middleware.unMouteVoice()
  await pass(10_000)
  expect(asked()).toEqual([['RTC_UNMUTE_VOICE']])
  middleware.muteVoice()
  tell('websock-closed', {})
  middleware.muteVoice()
  expect(await sent()).toEqual(['RTC_MUTE_VOICE'])
  await middleware.leaveChannel()
  heard()

  answers.RTC_MUTE_VOICE = false
  await middleware.muteVoice()
  answers.RTC_UNMUTE_VOICE = Promise.reject(new Error('There is no voice'))
  await middleware.unMouteVoice()
  expect(heard()).toEqual([
    ['mute-voice-response', { result: 0 }],
    ['unmute-voice-response', { result: 100 }],
  ])
})
