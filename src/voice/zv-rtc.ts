import type { PageVoiceEvents } from '#bridge/voice/voice-events'
import type { ZvRTCMiddleware } from '#bridge/voice/zv-rtc-middleware'
import type { RtcInitParams } from '#common/ipc/voice'
import { type VoiceError, ZV_RTC_CLIENT_ERROR_CODE } from '#common/voice/errors'
import { ZV_RTC_CLIENT_SUBJECT_EVENT } from '#common/voice/events'
import { defaultLogger } from '../log/page-log'
import { getBridge } from '../services/bridge'

/** The number of voice rooms at the voice service, as an application and as a kind of business. */
const AUDIO_CHANNEL = 11
const FREE_SPEECH_SOUND = 1

export interface VoiceJoinParams
  extends Omit<RtcInitParams, 'trackerId' | 'audioMode' | 'appId' | 'bizType' | 'env'> {
  tracerId: number
  /** One of `VOICE_EFFECT_MODE`. */
  audioMode?: number
  /** One of `JoinMode`. */
  joinMode?: number
}

type JoinError = Partial<Omit<VoiceError, 'err_code'>> & { err_code: number | null }

/** Which step failed, and why. A request that the host refuses gives no code. */
interface JoinFailure {
  client: 'client' | 'stream'
  type: 'init' | 'join'
  error: JoinError | Error
}

export type JoinResult = { success: true } | { success: false; data: JoinFailure }

/** The engine has stopped talking, or is told to: what is left of the connection goes as well. */
const LEAVE_REASONS = {
  'publish-failed': 'publish stream failed',
  'websock-closed': 'websock closed',
  'force-leave-channel': 'notify force leave channel',
  'force-channel-leave-channel': 'notify force channel leave channel',
  'device-change': 'notify force leave channel because change device login',
  'channel-switch': 'notify force leave channel because switch channel id',
  'repeated-join': 'notify force leave channel because repeated join curr channel id',
} as const

type EventName = keyof PageVoiceEvents
type Listener<Name extends EventName> = (payload: PageVoiceEvents[Name]) => void
interface Subscription {
  unsubscribe: () => void
}

const mainWindow = getBridge('mainWindow')

/**
 * The page's one way to the voice engine. Without the main window's bridge its operations do nothing.
 * What they begin is told by events.
 */
class NativeRTC {
  constructor() {
    for (const [name, reason] of Object.entries(LEAVE_REASONS)) {
      this.subscribe(name as EventName, () => this.leave(reason))
    }
    this.subscribe('force-mute', () => this.muteVoice())
    this.subscribe('force-channel-mute', () => this.muteVoice())
  }

  /** Never fails, and leaves no connection behind that didn't come about. */
  async join(params: VoiceJoinParams): Promise<JoinResult> {
    const failure = await this.#join(params)
    if (!failure) return { success: true }
    defaultLogger.error('RTC JOIN CHANNEL ERROR', failure.client, failure.type, failure.error)
    const { error } = failure
    await this.leave('err_msg' in error ? error.err_msg : '')?.catch(() => {})
    return { success: false, data: failure }
  }

  leave = (reason = '', code?: number) => this.#rtc?.leaveChannel(reason, code)

  setAudioMode = (mode: number) => this.#rtc?.setAudioMode(mode)
  setRemoteUserAudioVolume = (uid: number, volume: number) =>
    this.#rtc?.setRemoveUserAudioVolume(uid, volume)
  /** @offered */
  getRemoteUserAudioVolume = (uid: number) => this.#rtc?.getRemoteUserAudioVolume(uid)
  /** @offered */
  muteChannel = () => this.#rtc?.muteChannel()
  /** @offered */
  unmuteChannel = () => this.#rtc?.unMuteChannel()
  muteVoice = () => this.#rtc?.muteVoice()
  unMuteVoice = () => this.#rtc?.unMouteVoice()
  setMicrophoneVolume = (volume: number) => this.#rtc?.setMicrophoneVolume(volume)
  setAudioVolume = (volume: number) => this.#rtc?.setAudioVolume(volume)
  /** The default device where there is none of that id. */
  setInputDevice = (deviceId?: string) => this.#rtc?.setInputDevice(deviceId)
  setOutputDevice = (deviceId?: string) => this.#rtc?.setOutputDevice(deviceId)
  /** @offered */
  muteLocalAudioStream = (isMute: boolean) => this.#rtc?.muteLocalAudioStream(isMute)
  startPublishStream = () => this.#rtc?.togglePublishStream(true)
  stopPublishStream = () => this.#rtc?.togglePublishStream(false)

  /** Devices of every kind. Their names are known once the microphone may be used. */
  async getDevice(): Promise<MediaDeviceInfo[]> {
    if (!navigator.mediaDevices?.enumerateDevices) {
      throw new Error('not supported mediaDevices.enumerateDevices!')
    }
    return navigator.mediaDevices.enumerateDevices()
  }

  /** Without a name the listener hears of everything that happens in a voice room. */
  subscribe<Name extends EventName>(name: Name, listener: Listener<Name>): Subscription
  subscribe(listener: (payload: unknown) => void): Subscription
  subscribe(first: EventName | ((payload: unknown) => void), listener?: Listener<EventName>) {
    if (typeof first === 'function') {
      const all = ZV_RTC_CLIENT_SUBJECT_EVENT.map((name) => this.subscribe(name, first))
      return { unsubscribe: () => all.forEach(({ unsubscribe }) => void unsubscribe()) }
    }
    if (typeof listener !== 'function') return { unsubscribe() {} }
    // Of its own, so that a listener that is used twice can go once.
    const hear = (payload: unknown) => listener(payload as never)
    this.#rtc?.on(first, hear)
    return { unsubscribe: () => void this.#rtc?.off(first, hear) }
  }

  get #rtc() {
    return mainWindow.zvRTCMiddleware as ZvRTCMiddleware | undefined
  }

  async #join(params: VoiceJoinParams): Promise<JoinFailure | undefined> {
    const { tracerId, joinMode = 0, audioMode = FREE_SPEECH_SOUND, ...config } = params
    const { channelId, userId } = params
    const rtc = this.#rtc
    let step: Omit<JoinFailure, 'error'> = { client: 'client', type: 'init' }
    const { ERR_CLIENT_INIT_FAILED, ERR_STREAM_INIT_FAILED } = ZV_RTC_CLIENT_ERROR_CODE
    try {
      if (!rtc) return { ...step, error: ERR_CLIENT_INIT_FAILED }
      const kind = { audioMode, appId: AUDIO_CHANNEL, bizType: AUDIO_CHANNEL }
      const code = await rtc.init({ ...config, ...kind, trackerId: String(tracerId) })
      if (code !== 0) return { ...step, error: { ...ERR_CLIENT_INIT_FAILED, err_code: code } }

      step = { client: 'stream', type: 'init' }
      const isReady = await rtc.initStream({ audio: true, video: false })
      if (!isReady) return { ...step, error: ERR_STREAM_INIT_FAILED }

      step = { client: 'client', type: 'join' }
      const answer = await rtc.joinChannel({ channelId, userId, joinMode })
      if (answer?.err_code === 0) return undefined
      return { ...step, error: answer ?? ZV_RTC_CLIENT_ERROR_CODE.ERR_JOIN_CHANNEL_FAILED }
    } catch (error) {
      return { ...step, error: error as Error }
    }
  }
}

export const ZVRTC = new NativeRTC()
