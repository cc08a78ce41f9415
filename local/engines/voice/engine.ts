/*
 * Runs voice calls in an invisible browser window and translates between it and the host. The
 * host's calls become orders on one IPC channel, held back until the page has loaded and its
 * script has run. Reports return on the same channel and reach the host's handler or audio
 * observer by method name. The handler arrives with init, so nothing can be told to it before. If
 * the page is lost, the host hears of a lost connection after a successful join, and of a failed
 * join before one.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { BrowserWindow } from 'electron'
import type {
  RtcEngineContext,
  VoiceAudioObserver,
  VoiceEngine,
  VoiceEventHandler,
} from '#common/engines/voice'
import type { VoiceServers } from '../../../web-voice/config'
import { CHANNEL, type DeviceNames, type Orders, type Reports } from './messages'

const FULL_VOLUME = 100
const JOIN_FAILED = 4

/** Of the last window: the next one tells them anew. */
export const devices: Record<'microphones' | 'speakers', DeviceNames> = {
  microphones: {},
  speakers: {},
}

/**
 * Talks in a hidden window, with the web voice client. Only pages of the application's own origin may
 * use the microphone, so the window has an address there, where no file is.
 */
export class Engine implements VoiceEngine {
  readonly #servers: VoiceServers
  readonly #window: BrowserWindow
  /**
   * Resolves once the page's script has run; every order waits for it.
   */
  readonly #ready: Promise<unknown>
  /**
   * Kept on this side so that getRemoteUserVols can answer at once, without asking the page.
   */
  readonly #volumes = new Map<string, number>()
  #handler: VoiceEventHandler | undefined
  #observer: VoiceAudioObserver | undefined
  /**
   * Stays true after the first successful join, even once the channel has been left.
   */
  #isJoined = false
  #isLost = false

  constructor(servers: VoiceServers, folder: string) {
    this.#servers = servers
    this.#window = new BrowserWindow({
      show: false,
      skipTaskbar: true,
      webPreferences: {
        preload: join(folder, 'voice-preload.cjs'),
        // Nobody ever sees it, and it is heard all the same.
        backgroundThrottling: false,
      },
    })
    const { webContents } = this.#window
    webContents.on('ipc-message', (_event, channel, name, ...values) => {
      if (channel === CHANNEL) this.#take(name, values)
    })
    webContents.on('render-process-gone', () => this.#lose('Its process has ended'))
    // With `||`, a variable that is set but empty falls back to the application's own scheme as
    // well.
    const origin = process.env.ZV_PAGE_SERVER || 'zvpages://app'
    const script = readFileSync(join(folder, 'voice-page.js'), 'utf8')
    this.#ready = this.#window
      .loadURL(`${origin}/voice-engine`)
      .then(() => webContents.executeJavaScript(script))
    // Covers a page that doesn't load as well as a script that throws.
    this.#ready.catch((error) => this.#lose(String(error)))
  }

  setClientRole() {}

  init(context: RtcEngineContext): number {
    this.#handler = context.eventHandler
    // The ids travel as text, whatever type the host gives them in.
    this.#order('init', {
      servers: this.#servers,
      appId: context.appId,
      bizType: context.biz_type,
      tracerId: context.tracerId,
      uid: String(context.uid),
      channelId: String(context.channelId),
      roomId: String(context.rid),
      nickName: context.nickName,
    })
    return 0
  }

  set_biz_type() {}
  enable_audio() {}
  disable_audio() {}
  enable_video() {}
  disable_video() {}
  renew_token() {}
  StreamControl() {}

  get_media_engine() {
    return {
      registerAudioFrameObserver: (observer: VoiceAudioObserver) => {
        this.#observer = observer
      },
      registerVideoFrameObserver() {},
    }
  }

  setDid(deviceId: string) {
    this.#order('setDid', deviceId)
  }

  join_channel(): number {
    this.#order('join')
    // The 0 returned next only means that the order was accepted. Whether the join succeeded is
    // told later, through the handler.
    return 0
  }

  re_join_channel(): number {
    return this.join_channel()
  }

  leave_channel2(_code: number, reason: string) {
    // A lost page can't answer an order, so the handler is told from here. The microtask lets the
    // host's current code finish first, so the answer never comes in the middle of its own call.
    if (this.#isLost) queueMicrotask(() => this.#handler?.on_leave_channel())
    else this.#order('leave', reason)
  }

  unregister_event_handler() {
    // Later reports find no listener and are dropped, while device lists are still taken in.
    this.#handler = undefined
    this.#observer = undefined
  }

  destroy() {
    if (!this.#window.isDestroyed()) this.#window.destroy()
  }

  enablePublishStream(publish: boolean) {
    this.#order('publish', publish)
  }

  muteLocalAudioStream(mute: boolean) {
    // A separate order from the 'mute' that MuteStream and UnMuteStream send, so the page can tell
    // the two apart.
    this.#order('muteLocally', mute)
    return 0
  }

  MuteStream() {
    this.#order('mute', true)
  }

  UnMuteStream() {
    this.#order('mute', false)
  }

  SetMicVol(volume: number) {
    this.#order('setMicrophoneVolume', volume)
    return 0
  }

  SetSpeakerVol(volume: number) {
    this.#order('setSpeakerVolume', volume)
    return 0
  }

  setAudioProcessMode(mode: number) {
    this.#order('setAudioMode', mode)
    return 0
  }

  getRemoteUserVols(uid: bigint): number {
    // Keys are text: 7n looks up '7', the form that setRemoteUserVols stores. A user whose volume
    // was never set counts as 100.
    return this.#volumes.get(String(uid)) ?? FULL_VOLUME
  }

  setRemoteUserVols(volumes: Record<string, number>) {
    for (const [uid, volume] of Object.entries(volumes)) {
      this.#volumes.set(uid, volume)
      // One order for each user: { '7': 40, '8': 90 } sends two.
      this.#order('setUserVolume', uid, volume)
    }
    return 0
  }

  getAudioPlayers() {
    // The lists map device ids to labels, so this returns the labels alone.
    return Object.values(devices.speakers)
  }

  SetRecoderDevice(name: string) {
    this.#order('setMicrophone', name)
  }

  SetPlayDevice(name: string) {
    this.#order('setSpeaker', name)
  }

  SetDefaultRecoderDevice() {
    // An order without a name asks for the default device.
    this.#order('setMicrophone')
    return 0
  }

  SetDefaultPlayDevice() {
    this.#order('setSpeaker')
    return 0
  }

  /** In the order in which they were given, the first once the page stands. */
  #order<Name extends keyof Orders>(name: Name, ...values: Parameters<Orders[Name]>) {
    const send = () => {
      // Checked when the order is sent, not when it is given, because the window may be destroyed
      // while the order waits.
      if (!this.#window.isDestroyed()) this.#window.webContents.send(CHANNEL, name, ...values)
    }
    // Callbacks on one promise run in the order they were added, which keeps the orders in
    // sequence. If the page failed, they are dropped quietly, since the constructor's catch has
    // already passed the failure to #lose.
    this.#ready.then(send, () => {})
  }

  #take(name: keyof Reports, values: unknown[]) {
    // Device lists are for this module, not for the host's listeners, so they are stored even when
    // no handler is registered.
    if (name === 'devices') {
      ;[devices.microphones, devices.speakers] = values as [DeviceNames, DeviceNames]
      return
    }
    if (name === 'on_join_channel_success') this.#isJoined = true
    // The handler comes first, so the observer gets only reports whose name the handler doesn't
    // have. A name that neither has is ignored.
    const listener = [this.#handler, this.#observer].find((target) => target && name in target)
    // Called on its owner, so that a listener written as a class keeps its `this`.
    if (listener) Reflect.get(listener, name).apply(listener, values)
  }

  #lose(reason: string) {
    // From here on leave_channel2 answers by itself instead of sending an order.
    this.#isLost = true
    if (this.#isJoined) this.#handler?.on_connection_lost()
    else this.#handler?.on_error(JOIN_FAILED, reason)
  }
}
