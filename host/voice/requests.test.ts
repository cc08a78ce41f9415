/*
 * Sends requests as a page does, through the answering code and ZvRTCIpc down to a scripted
 * engine, and plays the engine's callbacks by hand. What the engines were asked gathers in asked
 * and what the page was told in told, so that a test can compare both with the answers. Time is
 * faked, so every wait has to be advanced explicitly. The helpers that read the two lists also
 * empty them.
 */
import type { WebContents } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { RtcEngineContext, VoiceAudioObserver } from '#common/engines/voice'
import type { HostReply } from '#common/ipc/reply'
import type { RtcBusEvent } from '#common/ipc/voice'
import { callHost, FakePage } from '../testing/electron'
import type { BaseWindow } from '../windows/base-window'
import { openWindows } from '../windows/open-windows'
import { answerRequests } from './answer-requests'
import { findDevice } from './find-device'
import { ZvRTCIpc } from './zv-rtc-ipc'

// Vitest lifts these calls above the imports, so the modules under test get the fakes although
// they are imported further up.
vi.mock('electron', () => import('../testing/electron'))
vi.mock('../store/data-folders', () => ({ dataFolder: (...names: string[]) => names.join('/') }))
vi.mock('../device/device-id', () => ({ getDeviceID: () => 'AA-BB' }))
// Differs from the page's 'token', so that the first test can tell them apart: the engine's
// context gets 'jwt', and join_channel gets 'token'.
vi.mock('../signin/login-record', () => ({
  loginRecord: { read: async () => ({ jwt_token: 'jwt' }) },
}))
vi.mock('../logs/logger', () => {
  const logger = { error() {}, info() {} }
  return { logger, createLogger: () => logger }
})

/** All that was asked of the engines, in order. Each of them has a number. */
let asked: unknown[][]
/**
 * Engine number n stands at index n - 1.
 */
let engines: ReturnType<typeof scriptEngine>[]
let rtc: ZvRTCIpc
let told: RtcBusEvent[]

function scriptEngine(number: number) {
  const script = {
    number,
    context: undefined as RtcEngineContext | undefined,
    observer: undefined as VoiceAudioObserver | undefined,
    /** What joining answers at once. */
    joins: 0,
  }
  // Calls with an effect or a result of their own. The others are noted just the same and return
  // undefined.
  const known: Record<string, (...values: never[]) => unknown> = {
    init(context: RtcEngineContext) {
      script.context = context
      return 0
    },
    get_media_engine: () => ({
      registerAudioFrameObserver: (observer: VoiceAudioObserver) => {
        script.observer = observer
      },
      registerVideoFrameObserver() {},
    }),
    join_channel: () => script.joins,
  }
  // The script's own properties are read as they are, and any other name becomes a function that
  // notes its call. A method that a test assigns to an engine is an own property from then on: it
  // replaces the scripted one, and its calls aren't noted.
  const engine = new Proxy(script, {
    get: (_script, name: string) =>
      Object.hasOwn(script, name)
        ? Reflect.get(script, name)
        : (...values: never[]) => {
            asked.push([number, name, ...values])
            return known[name]?.(...values)
          },
  })
  return engine
}

const library = {
  InitRtc() {},
  UninitRtc: vi.fn(),
  createZervaRtcEngine() {
    const engine = scriptEngine(engines.length + 1)
    engines.push(engine)
    return engine
  },
  // Noted in the same list as the engine's calls, so that the order of the two can be checked.
  destroyZervaRtcEngine: ({ number }: { number: number }) => asked.push([number, 'destroyed']),
  getZervaRtcVersin: () => '1',
  getAudioRecordDevices: () => ({ a: 'Microphone', b: 'Headset' }),
  getAudioPlayerDevices: () => ({}),
}

/**
 * Each request comes from a new page, entered under the name mainWindow because others are
 * refused. A reply that isn't ok is thrown, so a test that expects a value fails with the host's
 * message.
 */
async function request(channel: string, ...values: unknown[]) {
  const page = new FakePage()
  openWindows.set(page as unknown as WebContents, { name: 'mainWindow' } as BaseWindow)
  const reply = (await callHost(page, channel, values)) as HostReply<unknown>
  if (!reply.ok) throw new Error(reply.message)
  return reply.value
}

/**
 * Empties the whole list, also of calls that weren't asked for. Names that belong to the same step
 * therefore have to be given in one call; a second one would find nothing.
 */
const wasAsked = (...names: string[]) =>
  asked.splice(0).filter(([, name]) => names.includes(name as string))
const events = () => told.splice(0).map(({ eventName }) => eventName)
/**
 * The newest engine, unless a number is given. handler(1) plays callbacks that come late, from an
 * engine that was already left.
 */
const handler = (number = engines.length) => {
  const { context } = engines[number - 1] ?? {}
  if (!context) throw new Error('The engine was not initialised')
  return context.eventHandler
}

const params = { channelId: 7100004, userId: 1001, userName: '林', roomId: 7100004, token: 'token' }
const init = () => request('RTC_INIT', { ...params, trackerId: '7100004', env: 'Online' })
const joining = { channelId: 7100004, userId: 1001, joinMode: 1 }
const join = (joinMode = 1) => request('RTC_JOIN_CHANNEL', { ...joining, joinMode })

/**
 * Ends with an empty told and without any time having passed, so the first second after the join
 * still lies ahead.
 */
async function connect() {
  await init()
  const joined = join()
  handler().on_join_channel_success('7100004', '1001')
  await joined
  told.length = 0
}

beforeEach(() => {
  vi.useFakeTimers()
  asked = []
  engines = []
  told = []
  rtc = new ZvRTCIpc(library as never, (event) => told.push(event))
  answerRequests(rtc, () => {})
})

test('a connection from its beginning until nothing is left of it', async () => {
  expect(await request('RTC_CHECK_IS_CONNECTING')).toBe(false)
  expect(await join()).toBeNull()
  expect(await init()).toBe(0)
  expect(engines[0]?.context).toMatchObject({
    channelId: 7100004n,
    uid: 1001n,
    rid: 7100004n,
    appId: '11',
    biz_type: 11,
    tracerId: '7100004',
    token: 'jwt',
  })
  expect(await request('RTC_STREAM_INIT', { audio: true, video: false })).toBe(true)
  await request('RTC_TOGGLE_PUBLISH_STREAM', false)
  // Forgets the call that the toggle itself may have made: the enablePublishStream expected below
  // has to come from the join.
  asked.length = 0

  // Not awaited yet, since only the callback further down settles it.
  const joined = join(2)
  await vi.advanceTimersByTimeAsync(0)
  expect(wasAsked('setDid', 'enablePublishStream', 'join_channel')).toEqual([
    [1, 'setDid', 'AA-BB'],
    [1, 'enablePublishStream', false],
    [1, 'join_channel', 'token', 7100004n, '', 1001n],
  ])
  handler().on_join_channel_success('7100004', '1001')
  // Checked before the join is awaited, as the page has to hear the event ahead of the answer.
  expect(told).toEqual([
    { eventName: 'on_join_channel_success', payload: { channel: '7100004', uid: '1001' } },
  ])
  expect(await joined).toEqual({ err_code: 0 })

  // Unmuting twice enables publishing once, but asks the service both times.
  expect(await request('RTC_UNMUTE_VOICE')).toBe(true)
  expect(await request('RTC_UNMUTE_VOICE')).toBe(true)
  expect(wasAsked('enablePublishStream', 'UnMuteStream')).toEqual([
    [1, 'enablePublishStream', true],
    [1, 'UnMuteStream', 7100004n, 1001n, 0],
    [1, 'UnMuteStream', 7100004n, 1001n, 0],
  ])
  handler().on_mute_audio_resp(false, 0, '')
  expect(wasAsked('muteLocalAudioStream')).toEqual([])
  handler().on_mute_audio_resp(false, 10007, '')
  expect(wasAsked('muteLocalAudioStream')).toEqual([[1, 'muteLocalAudioStream', true]])
  expect(await request('RTC_LEAVE_CHANNEL', '用户点击退出')).toBe(true)
  // For requests the connection is gone at once, although its engine still waits for
  // on_leave_channel.
  expect(await request('RTC_UNMUTE_VOICE')).toBe(false)
  expect(await request('RTC_SET_AUDIO_VOLUME', 5)).toBeNull()
  handler().on_leave_channel()
  await vi.advanceTimersByTimeAsync(0)
  expect(wasAsked('leave_channel2', 'destroy', 'destroyed')).toEqual([
    [1, 'leave_channel2', 80001, '用户点击退出'],
    [1, 'destroy', true],
    [1, 'destroyed'],
  ])
})

test.each([
  [
    'refused by the service',
    10021,
    '{"msg":"满了"}',
    { err_code: 10021, err_msg: '{"msg":"满了"}' },
  ],
  ['failed otherwise', 3, 'text', { err_code: 4, err_msg: 'JOIN_CHANNEL_FAILED' }],
])('a join that is %s', async (_name, code, text, answer) => {
  await init()
  const joined = join()
  // Neither of these two may settle the join. If one did, the answer would be err_code 4 in the
  // first case too, instead of 10021.
  handler().on_error(40010, 'expired')
  handler().on_error(0, '')
  await vi.advanceTimersByTimeAsync(0)
  expect(wasAsked('renew_token')).toEqual([[1, 'renew_token', 'jwt']])
  handler().on_error(code, text)
  expect(await joined).toMatchObject(answer)
})

test('a join that nobody answers fails after 20 s, and at once where the user leaves', async () => {
  await init()
  let joined = join()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await joined).toMatchObject({ err_code: 4 })
  // A failed join leaves the connection usable for another try. This one is settled by the leave
  // alone, as no time is advanced.
  joined = join()
  await request('RTC_LEAVE_CHANNEL')
  expect(await joined).toMatchObject({ err_code: 4 })
})

test('the next engine waits for the end of the last one, which then changes nothing more', async () => {
  await connect()
  await request('RTC_LEAVE_CHANNEL')
  // Stays pending while the first engine takes its leave. At 5999 ms there is still one engine; at
  // 6000 ms it is given up and the second one is made.
  const next = init()
  // The connection was left already, so that its loss must not reach the page.
  handler(1).on_connection_lost()
  await vi.advanceTimersByTimeAsync(5999)
  expect([engines.length, events()]).toEqual([1, []])
  await vi.advanceTimersByTimeAsync(1)
  expect(await next).toBe(0)
  // Compares the end of engine 1 with the first call to engine 2. Two engines must not be at work
  // side by side.
  expect(asked.findIndex(([, name]) => name === 'destroyed')).toBeLessThan(
    asked.findIndex(([number]) => number === 2),
  )
  handler(1).on_leave_channel()
  handler(1).on_leave_by_sys(1)
  expect(events()).toEqual([])

  await request('RTC_LEAVE_CHANNEL')
  const given = init()
  // Withdraws the init that is still waiting. When engine 2 has ended, that init answers null and
  // no third engine is made.
  await request('RTC_LEAVE_CHANNEL')
  handler(2).on_leave_channel()
  expect(await given).toBeNull()
  expect(engines).toHaveLength(2)
})

test('an engine that fails to leave is destroyed all the same', async () => {
  await connect()
  // Becomes an own property of the script, and so takes the place of the noted call.
  Object.assign(engines[0] ?? {}, {
    leave_channel2() {
      throw new Error('broken')
    },
  })
  await request('RTC_LEAVE_CHANNEL')
  // No time is advanced, so a leave that throws must not cost the 6 s either.
  expect(await init()).toBe(0)
  expect(wasAsked('destroyed')).toEqual([[1, 'destroyed']])
})

test('who comes and goes in the first second was there before', async () => {
  await connect()
  const move = () => {
    handler().on_remote_user_joined('1002')
    handler().on_remote_user_leaved('1002')
    handler().on_remote_user_mute_audio('1002', true)
    return events()
  }
  // Of the three callbacks only the mute gets through before the second is over.
  expect(move()).toEqual(['remote-user-mute'])
  await vi.advanceTimersByTimeAsync(1000)
  expect(move()).toEqual([
    'remote_user_joined',
    'peer-leave',
    'remote_user_leaved',
    'remote-user-mute',
  ])
  handler().on_error(80009, '')
  handler().on_connection_lost()
  expect(events()).toEqual(['publish-failed', 'send-delay', 'websock-closed'])
  // After the loss it is as in the first second: the mute is told, coming and going aren't.
  expect(move()).toEqual(['remote-user-mute'])
})

test('a kick tells its reason', async () => {
  await connect()
  // 0 and 6 lie just outside the known reasons and must leave no event.
  for (const reason of [0, 1, 2, 3, 4, 5, 6]) handler().on_leave_by_sys(reason)
  expect(told.map(({ eventName, payload }) => [payload, eventName])).toEqual([
    [1, 'force-leave-channel'],
    [2, 'force-channel-leave-channel'],
    [3, 'device-change'],
    [4, 'channel-switch'],
    [5, 'repeated-join'],
  ])
})

test('quitting waits for the service, but not for long', async () => {
  await connect()
  const quit = rtc.quit()
  // One millisecond before the limit of 1 s. The engine never confirms its leave here, so only the
  // limit lets the quit go on.
  await vi.advanceTimersByTimeAsync(999)
  expect(library.UninitRtc).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await quit
  expect(library.UninitRtc).toHaveBeenCalledOnce()
  // After the quit no new connection begins, and the request answers null instead of failing.
  expect(await init()).toBeNull()
})

test('who quits right after he has hung up waits no longer', async () => {
  await connect()
  await request('RTC_LEAVE_CHANNEL')
  const hasQuit = vi.fn()
  rtc.quit().then(hasQuit)
  // The hang-up alone could wait 6 s for its engine. The quit's limit of 1 s holds for that wait
  // as well.
  await vi.advanceTimersByTimeAsync(1000)
  expect(hasQuit).toHaveBeenCalled()
})

// "Mic 2" contains "Mic" too, and the longer name has to win. "Head" is found the other way round,
// as a part of "Headset". The empty name in the list is contained in every label, and would be the
// answer for "Camera" if it weren't left out.
test.each([
  ['Mic 2', 'Mic 2'],
  ['Mic 2 (1234:abcd)', 'Mic 2'],
  ['Head', 'Headset'],
  ['Camera', undefined],
  ['', undefined],
])('the device that pages call "%s" is %s', (label, name) => {
  expect(findDevice(['Mic', 'Mic 2', '', 'Headset'], label)).toBe(name)
})
