import type { VoiceEngine } from '#common/engines/voice'
import {
  type EngineVoiceEvents,
  type JoinAnswer,
  JoinMode,
  type JoinRequest,
  type RtcBusEvent,
  type RtcInitParams,
} from '#common/ipc/voice'
import { ZvrtcDefine } from '#common/voice/errors'
import { type Deferred, deferred } from '../deferred'
import { getDeviceID } from '../device/device-id'
import { RtcEngineEventHandler } from './event-handler'

const LONGEST_JOIN_MS = 20_000
/** So long the engine reports as new those who were there before. */
const READY_MS = 1000

const { ERR_JOIN_CHANNEL_FAILED } = ZvrtcDefine.ErrorCode

/** One engine, and what the host knows of its connection. */
export class RtcConnection {
  isConnected = false
  isConnectedReady = false
  readonly eventHandler = new RtcEngineEventHandler(this)
  readonly #hasLeft = deferred()
  readonly #send: (event: RtcBusEvent) => void
  #stage: 'open' | 'leaving' | 'over' = 'open'
  #isPublished = false
  #joining: Deferred<JoinAnswer> | undefined
  #readyTimer: NodeJS.Timeout | undefined

  constructor(
    readonly engine: VoiceEngine,
    /** Of the last initialisation, with the ids of the last join. */
    public params: RtcInitParams,
    send: (event: RtcBusEvent) => void,
  ) {
    this.#send = send
  }

  /** What an engine tells while it is left, or later, is no news of the next connection. */
  emitEvent<Name extends keyof EngineVoiceEvents>(
    eventName: Name,
    payload: EngineVoiceEvents[Name],
  ) {
    if (this.#stage === 'open') this.#send({ eventName, payload } as RtcBusEvent)
  }

  toggleRtcConnectStatus(isConnected: boolean) {
    clearTimeout(this.#readyTimer)
    this.isConnected = isConnected
    this.isConnectedReady = false
    if (!isConnected) return
    this.#readyTimer = setTimeout(() => {
      this.isConnectedReady = true
    }, READY_MS)
  }

  /** Answers once the engine has joined or failed to, and fails where the user leaves before that. */
  async join({ channelId, userId, joinMode }: JoinRequest): Promise<JoinAnswer> {
    const { engine } = this
    this.params = { ...this.params, channelId, userId }
    const { did, audioChannelMicDetectInterval, audioVolumeInterval, audioMode } = this.params
    engine.setDid(did || getDeviceID())
    engine.SetMicVol(audioChannelMicDetectInterval || 0)
    engine.SetSpeakerVol(audioVolumeInterval || 0)
    engine.setAudioProcessMode(audioMode || 1)
    this.toggleRtcConnectStatus(false)
    this.settleJoin(ERR_JOIN_CHANNEL_FAILED)
    const joining = deferred<JoinAnswer>()
    this.#joining = joining
    engine.enablePublishStream(joinMode !== JoinMode.GROUP_MODE)
    const { token } = this.params
    if (engine.join_channel(token, BigInt(channelId), '', BigInt(userId)) !== 0)
      return ERR_JOIN_CHANNEL_FAILED
    const limit = setTimeout(() => joining.resolve(ERR_JOIN_CHANNEL_FAILED), LONGEST_JOIN_MS)
    const answer = await joining.promise
    clearTimeout(limit)
    return answer
  }

  settleJoin(answer: JoinAnswer) {
    this.#joining?.resolve(answer)
  }

  rejoin() {
    const { token, channelId, userId } = this.params
    return this.engine.re_join_channel(token, BigInt(channelId), '', BigInt(userId))
  }

  renewToken(token: string) {
    if (this.#stage === 'open') this.engine.renew_token(token)
  }

  togglePublish(publish: boolean) {
    this.engine.enablePublishStream(publish)
    this.#isPublished = publish
  }

  mute() {
    this.engine.muteLocalAudioStream(true)
    this.engine.MuteStream(...this.#place(), 0)
  }

  unmute() {
    if (!this.#isPublished) this.togglePublish(true)
    this.engine.muteLocalAudioStream(false)
    this.engine.UnMuteStream(...this.#place(), 0)
  }

  /** Completes once the service knows, or doesn't answer. */
  async leave(reason: string, code: number, longest: number): Promise<void> {
    this.#stage = 'leaving'
    const limit = setTimeout(() => this.#hasLeft.resolve(true), longest)
    this.toggleRtcConnectStatus(false)
    this.settleJoin(ERR_JOIN_CHANNEL_FAILED)
    this.engine.enablePublishStream(false)
    this.engine.leave_channel2(code, reason)
    await this.#hasLeft.promise
    clearTimeout(limit)
    this.#stage = 'over'
  }

  onLeaveChannel() {
    if (this.#stage === 'over') return
    this.#hasLeft.resolve(true)
    this.#send({ eventName: 'on_leave_channel', payload: {} })
  }

  #place = () => [BigInt(this.params.roomId), BigInt(this.params.userId)] as const
}
