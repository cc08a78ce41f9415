import { delay } from 'es-toolkit'
import { RtcLogLevel, type VoiceLibrary } from '#common/engines/voice'
import type { RtcBusEvent, RtcInitParams } from '#common/ipc/voice'
import { loginRecord } from '../signin/login-record'
import { engineContext, type FirstContext, firstContext } from './engine-context'
import { AudioFrameObserver } from './event-handler'
import { RtcConnection } from './rtc-connection'
import { voiceLog } from './voice-log'

const DEFAULT_LEAVE_CODE = 80001
const LONGEST_LEAVE_MS = 6000
/** A service that doesn't answer can't keep the application open. */
const LONGEST_LAST_LEAVE_MS = 1000

/** Keeps at most one voice engine, from a connection's beginning until the service knows its end. */
export class ZvRTCIpc {
  connection: RtcConnection | undefined
  readonly library: VoiceLibrary
  readonly #send: (event: RtcBusEvent) => void
  #firstContext: FirstContext | undefined
  #leaving: Promise<void> = Promise.resolve()
  /** Counts how often the user has left, also without a connection. */
  #leaves = 0
  #destoried = false

  constructor(library: VoiceLibrary, send: (event: RtcBusEvent) => void) {
    this.library = library
    this.#send = send
    library.InitRtc(RtcLogLevel.INFO)
  }

  /** Waits for the end of the last connection. Answers the engine's result, null without an engine. */
  async init(params: RtcInitParams): Promise<number | null> {
    const leaves = this.#leaves
    await this.#leaving
    const { jwt_token: token } = await loginRecord.read()
    // Whoever has left meanwhile would otherwise be connected again.
    if (leaves !== this.#leaves || this.#destoried) return null
    this.connection ??= this.#createConnection(params)
    if (!this.connection) return null
    this.connection.params = params
    this.#firstContext ??= firstContext(params)
    const { engine, eventHandler } = this.connection
    engine.setClientRole(1)
    const context = engineContext(this.#firstContext, params, { eventHandler, token })
    const result = engine.init(context)
    engine.set_biz_type(context.biz_type, 'default', false, false)
    try {
      engine.SetDefaultPlayDevice()
      engine.SetDefaultRecoderDevice()
      voiceLog.info('getAudioPlayers', engine.getAudioPlayers())
    } catch (error) {
      voiceLog.error('The default devices', error)
    }
    return result
  }

  initStream({ audio, video }: { audio: boolean; video: boolean }): boolean {
    if (!this.connection) return false
    const { engine } = this.connection
    try {
      const media = engine.get_media_engine()
      media.registerAudioFrameObserver(new AudioFrameObserver(this.connection))
      media.registerVideoFrameObserver({})
      if (video) engine.enable_video()
      else engine.disable_video()
      if (audio) engine.enable_audio()
      else engine.disable_audio()
      return true
    } catch (error) {
      voiceLog.error('The stream', error)
      return false
    }
  }

  togglePublish(publish: boolean): boolean {
    try {
      this.connection?.togglePublish(publish)
      return this.connection !== undefined
    } catch (error) {
      voiceLog.error('togglePublish', error)
      return false
    }
  }

  /** The connection counts as gone at once. */
  leave(reason = '', code = DEFAULT_LEAVE_CODE, longest = LONGEST_LEAVE_MS): void {
    this.#leaves++
    const { connection } = this
    if (!connection) return
    this.connection = undefined
    voiceLog.info('leave', reason, code)
    this.#leaving = connection
      .leave(reason || 'other reason', code, longest)
      .finally(() => this.#destoryZvRtcEngine(connection))
      .catch((error) => voiceLog.error('leave', error))
  }

  /** The others hear of it before the application ends. */
  async quit(): Promise<void> {
    voiceLog.info('will-quit, 清理RTC')
    this.#destoried = true
    const isConnected = this.connection !== undefined
    this.leave('unregiste', DEFAULT_LEAVE_CODE, LONGEST_LAST_LEAVE_MS)
    // The user may have hung up a moment ago.
    await Promise.race([this.#leaving, delay(LONGEST_LAST_LEAVE_MS)])
    if (isConnected) this.library.UninitRtc()
  }

  #createConnection(params: RtcInitParams): RtcConnection | undefined {
    const engine = this.library.createZervaRtcEngine()
    voiceLog.info('createZervaRtcEngine', Boolean(engine), this.library.getZervaRtcVersin())
    return engine && new RtcConnection(engine, params, this.#send)
  }

  #destoryZvRtcEngine({ engine }: RtcConnection) {
    engine.unregister_event_handler()
    engine.destroy(true)
    this.library.destroyZervaRtcEngine(engine)
  }
}
