import type { UnknownAction } from '@reduxjs/toolkit'
import { Subject } from 'rxjs'
import { beforeEach, expect, test, vi } from 'vitest'
import { SubChannelType } from '#common/channel-kinds'
import type { ApiEnvelope } from '#common/webapi/types'
import { multiUserSlice } from '../channels/me/multi-user'
import { groupSlice } from '../channels/rooms/groups'
import { subChannelSlice } from '../channels/rooms/sub-channels'
import { channelSlice } from '../channels/visit/visited-channel'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { notify } from '../components/ToastHost/notify'
import { getSingleInstance } from '../services/service-look-up'
import { myUserInfoSlice } from '../signin/my-user-info'
import { createStore } from '../start/create-store'
import { userHttp } from '../webapi/http'
import { ChannelVoiceListServices } from './channel-voice-list-services'
import { soundSlice } from './sound'
import { startVoice } from './start-voice'
import { VoiceChannelControlService } from './voice-channel-control-service'
import { voiceChannelControlPanelSlice } from './voice-connection'
import { INPUT_TYPE, VoiceMode } from './voice-settings'

const { engine, chat } = vi.hoisted(() => {
  const listeners = new Map<string, ((payload: unknown) => void)[]>()
  const asked: unknown[][] = []
  const answers: Record<string, () => unknown> = {}
  const known = {
    on: (name: string, listener: () => void) =>
      void listeners.set(name, [...(listeners.get(name) ?? []), listener]),
  }
  /** Notes what it is asked, and answers what stands in `answers`. */
  const zvRTCMiddleware = new Proxy(known, {
    get: (target, name: string) =>
      Reflect.get(target, name) ??
      (async (...values: unknown[]) => {
        asked.push([name, ...values])
        return answers[name]?.()
      }),
  })
  Object.assign(globalThis, { channelBridge: { mainWindow: { zvRTCMiddleware } } })
  const tell = (name: string, payload: unknown = {}) => {
    for (const hear of listeners.get(name) ?? []) hear(payload)
  }
  return { engine: { asked, answers, tell }, chat: { isReady: true } }
})
vi.mock('../im/tim-services', () => ({
  TimServices: class {
    waitIMReady = async () => chat.isReady
    usedElsewhere$ = new Subject()
    getSYSObservable = () => new Subject()
  },
}))
vi.mock('../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../webapi/http', () => ({
  http: { get: async () => undefined },
  userHttp: { get: vi.fn(), post: vi.fn() },
}))
vi.mock('../components/ConfirmDialog/modal-confirm', () => ({
  modalConfirm: vi.fn(() => () => {}),
  ask: async () => 'ok',
}))
vi.mock('../components/ToastHost/notify', () => ({ notify: vi.fn() }))
vi.stubGlobal('api', {
  getDeviceId: async () => 'did',
  logToFile() {},
  sentryCaptureException() {},
})

const { store } = createStore()
startVoice()
const control = getSingleInstance(VoiceChannelControlService)
const panel = () => store.getState().channel.voiceChannelControlPanel
/** What the engine was told since, but for its devices. */
const orders = () =>
  engine.asked
    .splice(0)
    .map((order) => order.join(' '))
    .filter((order) => !/Device/.test(order))
const connect = (secondChannelID: number) =>
  control.connectVoiceChannel({ firstChannelID: 5, secondChannelID })
const reply = (data: object) =>
  ({ error: 0, data, originResponse: { data: { error: 0 } } }) as unknown as ApiEnvelope

const ME = 7
const FIRST = 51
const SECOND = 52

beforeEach(() => {
  store.dispatch(myUserInfoSlice.actions.updateMyUID(ME))
  store.dispatch(voiceChannelControlPanelSlice.actions.disconnect())
  store.dispatch(soundSlice.actions.initialSetting())
  const secondChannelType = SubChannelType.voice
  store.dispatch(
    subChannelSlice.actions.lv2channelReceived([
      { secondChannelId: FIRST, secondChannelType },
      { secondChannelId: SECOND, secondChannelType },
    ]),
  )
  store.dispatch(
    channelSlice.actions.hasEnterChannel({ firstChannelId: 5, secondChannelId: FIRST }),
  )
  vi.mocked(userHttp.get).mockResolvedValue(reply({}))
  vi.mocked(userHttp.post).mockResolvedValue(reply({ mode: 1 }))
  chat.isReady = true
  Object.assign(engine.answers, {
    init: () => 0,
    initStream: () => true,
    joinChannel() {
      engine.tell('on_join_channel_success')
      return { err_code: 0 }
    },
  })
  vi.clearAllMocks()
  engine.asked.length = 0
})

test('the newest choice of a room wins, and a second click is no second visit', async () => {
  const first = connect(FIRST)
  expect(connect(FIRST)).toBe(first)
  await Promise.all([first, connect(SECOND)])
  expect(panel()).toMatchObject({ connectStatus: 'connected', secondChannelID: SECOND })
  const joins = engine.asked.filter(([name]) => name === 'joinChannel')
  expect(joins).toEqual([['joinChannel', { channelId: SECOND, userId: ME, joinMode: 1 }]])

  // From one conversation into another, over a question.
  await connect(FIRST)
  expect(panel()).toMatchObject({ connectStatus: 'connected', secondChannelID: FIRST })
})

test('who hangs up while he is being connected stays out, until he tries again', async () => {
  const { joinChannel: join } = engine.answers
  let answer = (_answer: unknown) => {}
  engine.answers.joinChannel = () =>
    new Promise((resolve) => {
      answer = resolve
    })
  const attempt = connect(FIRST)
  await vi.waitFor(() => expect(engine.asked.at(-1)?.[0]).toBe('joinChannel'))
  control.disconnectVoiceChannel('用户点击退出')
  engine.tell('on_join_channel_success')
  expect(panel().connectStatus).toBe('idle')

  const another = connect(FIRST)
  await vi.waitFor(() => expect(panel().connectStatus).toBe('connecting'))
  Object.assign(engine.answers, { joinChannel: join })
  answer({ err_code: 4, err_msg: 'left' })
  await Promise.all([attempt, another])
  expect(panel().connectStatus).toBe('connected')
  expect([notify, modalConfirm].map((tell) => vi.mocked(tell).mock.calls.length)).toEqual([0, 0])
})

test('who hangs up is led into no room whose door he still waits for', async () => {
  /** Asks for the second room. What it gives opens the door. */
  function ask() {
    let open = () => {}
    const door = new Promise<ApiEnvelope>((resolve) => {
      open = () => resolve(reply({}))
    })
    vi.mocked(userHttp.get).mockReturnValueOnce(door)
    const attempt = connect(SECOND)
    expect(panel().wantedID).toBe(SECOND)
    return () => {
      open()
      return attempt
    }
  }
  await connect(FIRST)
  const openUnwanted = ask()
  await control.stopConnecting()
  await openUnwanted()
  expect(panel()).toMatchObject({ connectStatus: 'connected', secondChannelID: FIRST })

  const openAfterwards = ask()
  await control.hangUp('用户点击退出')
  await openAfterwards()
  expect(panel()).toMatchObject({ connectStatus: 'idle', wantedID: undefined })

  // He may ask again before the first answer is there.
  const openLate = ask()
  await control.stopConnecting()
  await connect(SECOND)
  expect(panel()).toMatchObject({ connectStatus: 'connected', secondChannelID: SECOND })
  await openLate()
  expect(engine.asked.filter(([name]) => name === 'joinChannel')).toHaveLength(2)
})

test('whoever has gone elsewhere instead only looks when he comes back', async () => {
  const enter = (secondChannelId: number) =>
    store.dispatch(channelSlice.actions.hasEnterChannel({ firstChannelId: 5, secondChannelId }))
  const wish = { fid: 5, sid: SECOND }
  const { setAutoConnect } = voiceChannelControlPanelSlice.actions
  const mine = { uid: ME, firstChannels: [{ firstChannelID: 5, inside: 1 }] }
  store.dispatch(multiUserSlice.actions.updateManyForUserFirstChannels(mine))
  store.dispatch(setAutoConnect(wish))
  enter(FIRST)
  enter(SECOND)
  store.dispatch(setAutoConnect({ fid: 5, sid: FIRST }))
  store.dispatch(channelSlice.actions.clearVisiteChannelInfo())
  enter(FIRST)
  expect(panel().wantedID).toBeUndefined()
  store.dispatch(setAutoConnect(wish))
  enter(SECOND)
  expect(panel().wantedID).toBe(SECOND)
})

test('nobody talks in a deleted room or asks who is there', async () => {
  await connect(FIRST)
  await getSingleInstance(ChannelVoiceListServices).init({
    firstChannelId: 5,
    secondChannelId: FIRST,
  })
  vi.mocked(userHttp.post).mockClear()
  const place = { firstChannelID: 5, secondChannelID: FIRST }
  store.dispatch(groupSlice.actions.removeSecondChannelFromGroup(place))
  expect(panel().connectStatus).toBe('idle')
  expect(userHttp.post).not.toHaveBeenCalled()
})

const refused = (err_msg: string) => () => ({ err_code: 10021, err_msg })

test.each([
  ['no engine', 'init', () => null, '加入失败, 请稍后重试'],
  ['a host that knows no voice', 'init', () => Promise.reject(new Error()), '加入失败, 请稍后重试'],
  ['no microphone', 'joinChannel', () => ({ err_code: 5 }), '加入失败，请稍后重试'],
  ['a full room', 'joinChannel', refused('{"error":403,"msg":"人数已满"}'), '人数已满'],
  ['a refusal without words', 'joinChannel', refused(''), '加入失败，请退出重试'],
])('%s ends the attempt, the engine and the wait', async (_name, step, answer, content) => {
  engine.answers[step] = answer
  await connect(FIRST)
  expect(panel()).toMatchObject({
    connectStatus: 'idle',
    connectDotInfo: { result: `2#${content}` },
  })
  expect(engine.asked.at(-1)?.[0]).toBe('leaveChannel')
  expect(modalConfirm).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ content }))
})

test('who is answered late each time is connected late', async () => {
  vi.useFakeTimers()
  const answerLate = (...request: unknown[]) => {
    const { options } = request.at(-1) as { options: { timeout: number } }
    return new Promise<ApiEnvelope>((resolve, reject) => {
      setTimeout(resolve, 20_000, reply({}))
      setTimeout(reject, options.timeout, new Error('timeout'))
    })
  }
  vi.mocked(userHttp.get).mockImplementationOnce(answerLate)
  vi.mocked(userHttp.post).mockImplementationOnce(answerLate)
  const attempt = connect(FIRST)
  await vi.advanceTimersByTimeAsync(40_000)
  vi.useRealTimers()
  await attempt
  expect(panel().connectStatus).toBe('connected')
})

test('without the chat or the servers nobody is connected', async () => {
  chat.isReady = false
  await connect(FIRST)
  chat.isReady = true
  vi.mocked(userHttp.post).mockRejectedValueOnce(
    Object.assign(new Error('cut'), { config: { token: 'secret' } }),
  )
  await connect(FIRST)
  const content = '网络异常，请稍后重试'
  expect(vi.mocked(modalConfirm).mock.calls.map(([options]) => options.content)).toEqual([
    content,
    content,
  ])
  expect(panel()).toMatchObject({
    connectStatus: 'idle',
    connectDotInfo: { result: '2#Error cut' },
  })
})

test('the engine follows the settings, the key to speak and what others decide', async () => {
  const { setLoundnessOutStatus, setInputVolume, updateInputType } = soundSlice.actions
  const { togglePublishStreamState, toggleCanSpeakInPressSpeak, updateVoiceMode } =
    voiceChannelControlPanelSlice.actions
  const hold = (isHeld: boolean) => toggleCanSpeakInPressSpeak(isHeld)
  await connect(FIRST)
  expect(orders().slice(-3)).toEqual(['muteVoice', 'setMicrophoneVolume 0', 'setAudioVolume 100'])

  const after = (act: UnknownAction | (() => void)) => {
    if (typeof act === 'function') act()
    else store.dispatch(act)
    return orders().join(', ')
  }
  const toggle = (isOpen: boolean) => () => control.toggleLoundnessInStatus(isOpen)
  expect(after(toggle(true))).toBe('unMouteVoice')
  expect(after(setInputVolume(80))).toBe('')
  expect(after(hold(true))).toBe('setMicrophoneVolume 80')
  expect(after(hold(false))).toBe('setMicrophoneVolume 0')
  expect(after(updateInputType(INPUT_TYPE.自由发言))).toBe('setMicrophoneVolume 80')
  // Whoever doesn't listen doesn't talk either, until he listens again.
  expect(after(setLoundnessOutStatus(false))).toBe(
    'setAudioVolume 0, muteVoice, setMicrophoneVolume 0',
  )
  expect(after(setLoundnessOutStatus(true))).toBe(
    'setAudioVolume 100, unMouteVoice, setMicrophoneVolume 80',
  )

  // What the engine says itself is no order for it.
  engine.tell('unmute-voice-response', { result: 1, response: '{"error":10007,"msg":"被禁言"}' })
  expect([orders(), store.getState().common.sound.loundnessInStatus]).toEqual([
    ['setMicrophoneVolume 0'],
    false,
  ])
  expect(notify).toHaveBeenLastCalledWith('info', '被禁言')

  after(toggle(true))
  expect(after(updateVoiceMode(VoiceMode.team))).toBe('')
  expect(after(togglePublishStreamState({ sid: FIRST, isPublish: false }))).toBe(
    'togglePublishStream false, muteVoice, setMicrophoneVolume 0',
  )
  expect(after(toggle(true))).toBe('')
  expect(notify).toHaveBeenLastCalledWith('info', '当前模式需申请上麦才可说话哦')
})

test('a microphone that was closed stays so whatever the service answers, and opens again', async () => {
  const isOpen = () => store.getState().common.sound.loundnessInStatus
  const refusal = { result: 10, response: '{"error":10}' }
  await connect(FIRST)
  engine.tell('mute-voice-response', refusal)
  expect(isOpen()).toBe(false)

  control.toggleLoundnessInStatus(true)
  engine.tell('unmute-voice-response', { result: 0 })
  control.toggleLoundnessInStatus(false)
  engine.tell('mute-voice-response', refusal)
  expect(isOpen()).toBe(false)
  orders()
  control.toggleLoundnessInStatus(true)
  expect(orders()).toContain('unMouteVoice')
})

test('who talks goes on into another default microphone, but not into one that is plugged in', async () => {
  const isOpen = () => store.getState().common.sound.loundnessInStatus
  const change = { currentDeviceInfo: { label: '桌面麦克风' }, isSwitched: true }
  await connect(FIRST)
  control.toggleLoundnessInStatus(true)
  engine.tell('audio-input-device-change', { ...change, isMoved: true })
  expect(isOpen()).toBe(true)
  engine.tell('audio-input-device-change', { ...change, isMoved: false })
  expect(isOpen()).toBe(false)
})
