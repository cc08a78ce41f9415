import type { DeepPartial } from 'pbf'
import { textToBytes } from '#common/voice/signalling/codec'
import {
  type BaseInfo,
  type LinkMicKeyEvent,
  LogLevel,
  LogNameCode,
  type SdpInfo,
  WebrtcSignalingType,
} from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import type { RpcClient } from '../signalling/rpc-client'
import type { StreamConfig } from '../stream-config'
import { limitSender, update_bandwidth_restriction } from './bandwidth'
import { CallbackSlots } from './callbacks'
import type { StreamSpec } from './constraints'
import { addLayers, LAYERS } from './layers'
import type { PublisherInfo } from './played-stream'
import { rewriteOffer } from './sdp-offer'
import { sendSignal } from './signals'
import { ZvrtcStream } from './stream'
import { OUTCOMES, type Outcome, PUBLISHER, SUBSCRIBER } from './ways'

export interface Offer {
  type: 'offer'
  sdp: string
}

/** An answer or a candidate of the voice service. */
export interface RemoteSignal {
  type: WebrtcSignalingType
  sdp_info: { sdp: string; sdp_mid?: string; sdp_mline_index?: number }
}

type StateCallback = (
  stream: ZvrtcStream | null,
  stream_id: string | null,
  info: PublisherInfo | undefined,
  connection: ZvrtcConnection,
) => void

interface ConnectionCallbacks {
  publish_ready: StateCallback
  publish_disconnected: StateCallback
  publish_failed: StateCallback
  subscribe_ready: StateCallback
  subscribe_disconnected: StateCallback
  subscribe_failed: StateCallback
  /** The offer is the very record that `create_offer` gave. */
  'ice-candidate': (
    is_publisher: boolean,
    stream_id: string | null,
    candidate: RTCIceCandidate,
    offer: Offer | null,
  ) => void
}

const { L_CODE_WEBRTC } = LogNameCode

type WithLegacyOptions = new (
  configuration: undefined,
  options: { optional: Record<string, boolean>[] },
) => RTCPeerConnection
const WATCHING_THE_PROCESSOR = { optional: [{ googCpuOveruseDetection: true }] }

/** One stream on its way: the user's own to the voice service, or that of another from there. */
export class ZvrtcConnection {
  readonly #callbacks = new CallbackSlots<ConnectionCallbacks>()
  readonly #way: typeof PUBLISHER | typeof SUBSCRIBER
  #peer_connection: RTCPeerConnection | null = null
  #media_stream: MediaStream | null = null
  #zvrtc_stream: ZvrtcStream | null = null
  #fake_stream: ZvrtcStream | null = null
  #offer: Offer | null = null
  /** Ends once the voice service's answer holds. */
  #answered = Promise.resolve()
  #is_closed = false
  #goog_cpu_overuse_detection = false
  #enable_svc = false
  /** Of the video, in kbit/s. 0 leaves it to the voice service. */
  #min_bit_rate = 0
  #max_bit_rate = 0

  constructor(
    private readonly is_publisher: boolean,
    private stream_id: string | null,
    private readonly websock_client: RpcClient,
    private readonly server: { stream_server_id: number },
    private readonly user: { user_id: number; room_id: number },
    private readonly spec: StreamSpec,
    private readonly base_info: DeepPartial<BaseInfo>,
    private readonly stream_config_parser: StreamConfig | undefined,
    private readonly info: PublisherInfo | undefined,
  ) {
    this.#way = is_publisher ? PUBLISHER : SUBSCRIBER
  }

  on<Name extends keyof ConnectionCallbacks>(
    name: Name,
    obj: unknown,
    cb: ConnectionCallbacks[Name],
  ): void {
    this.#callbacks.set(name, obj, cb)
  }

  get_peer_connection = () => this.#peer_connection
  get_stream_id = () => this.stream_id
  get_is_publisher_flag = () => this.is_publisher
  get_media_stream = () => this.#media_stream
  get_stream = () => this.#zvrtc_stream
  get_info = () => this.info
  is_closed = () => this.#is_closed

  get_sender(connection: RTCPeerConnection | null, kind: string): RTCRtpSender | undefined {
    return connection?.getSenders().find(({ track }) => track?.kind === kind)
  }

  set_streamId(id: string): void {
    this.stream_id = id
  }

  /** Counts for a peer connection that is created later. */
  set_goog_cpu_overuse_detection(isOn: boolean): void {
    this.#goog_cpu_overuse_detection = isOn
  }

  /** Counts for later offers. */
  set_enable_svc(isOn: boolean): void {
    this.#enable_svc = isOn
  }

  set_bit_rate(minimum: number, maximum: number): void {
    this.#min_bit_rate = minimum
    this.#max_bit_rate = maximum
  }

  /** Needs no servers of its own: the voice service names its candidates. */
  create_peer_connection(): void {
    const isWatched = this.#goog_cpu_overuse_detection
    ZvrtcLogger.log(`${isWatched ? 'enable' : 'disable'} googCpuOveruseDetection`)
    const connection = isWatched
      ? new (RTCPeerConnection as WithLegacyOptions)(undefined, WATCHING_THE_PROCESSOR)
      : new RTCPeerConnection({})
    this.#peer_connection = connection
    connection.onicecandidate = ({ candidate }) => this.#on_ice_candidate(candidate)
    connection.oniceconnectionstatechange = (event) => this.#on_ice_state_change(event)
    connection.onconnectionstatechange = () => this.#on_connection_state_change()
    if (this.is_publisher) return
    this.#report(' subscriber choose add track method')
    connection.ontrack = ({ track, streams: [media = new MediaStream([track])] }) =>
      this.#got_remote_stream(media)
  }

  /** A publisher sends what the stream has by now. */
  add_stream(stream: ZvrtcStream): void {
    this.#zvrtc_stream = stream
    stream.set_zvrtc_connection(this)
    const media = stream.media_stream
    if (!this.is_publisher || !media) return
    this.#report(', publisher choose add track method')
    for (const track of media.getTracks()) this.#peer_connection?.addTrack(track, media)
    this.#media_stream = media
  }

  #got_remote_stream(media: MediaStream) {
    this.#report(', got_remote_stream')
    this.#media_stream = media
    this.#zvrtc_stream?.set_media_stream(media)
    this.#zvrtc_stream?.update_player_src()
  }

  /**
   * Null where the browser makes none. The caller files the offer at once: its first candidate comes
   * with the next task.
   */
  async create_offer(): Promise<Offer | null> {
    const connection = this.#peer_connection
    if (!connection) return null
    try {
      const { sdp = '' } = await connection.createOffer(this.#offerOptions(connection))
      const offer: Offer = { type: 'offer', sdp: this.#rewrite(sdp) }
      this.#report(`, modified offer: ${JSON.stringify(offer)}`, this.#way.offerCode)
      this.#reportEvent(this.#way.offer)
      await this.#describe(connection.setLocalDescription(offer), ', set local description success')
      this.#offer = offer
      return offer
    } catch (error) {
      ZvrtcLogger.log('failed to create session description: ', String(error))
      const text = `failed to create session description, error :${error}`
      this.#report(text, L_CODE_WEBRTC, LogLevel.LOG_ERROR)
      return null
    }
  }

  #offerOptions(connection: RTCPeerConnection): RTCOfferOptions {
    const { audio, video } = this.spec
    const processing = this.stream_config_parser?.get_webrtc_process_config_info()
    const options = {
      offerToReceiveAudio: audio,
      offerToReceiveVideo: video,
      iceRestart: true,
      voiceActivityDetection: processing?.voice_detection ?? false,
    }
    this.#report(`, offer_options : ${JSON.stringify(options)}`)
    if (this.is_publisher) return options
    try {
      if (audio) connection.addTransceiver('audio')
      if (video) connection.addTransceiver('video')
      return {}
    } catch {
      ZvrtcLogger.log('just ignore addTransceiver error')
      return options
    }
  }

  #rewrite(sdp: string): string {
    return rewriteOffer(sdp, {
      cbr: this.stream_config_parser?.get_audio_config_info().cbr ?? false,
      svc: this.#enable_svc,
      report: (text) => this.#report(text, LogNameCode.L_CODE_MIN),
    })
  }

  /** A description that the browser refuses is only reported. */
  async #describe(description: Promise<void>, success: string) {
    try {
      await description
      this.#report(success)
    } catch (error) {
      ZvrtcLogger.log('failed to set session description: ', error)
      const text = `, failed to set session description, error : ${error}`
      this.#report(text, L_CODE_WEBRTC, LogLevel.LOG_ERROR)
    }
  }

  #on_ice_candidate(candidate: RTCIceCandidate | null) {
    ZvrtcLogger.log('ICE candidate:', candidate?.candidate ?? '(null)')
    if (!candidate?.candidate) return
    this.#callbacks.call('ice-candidate', this.is_publisher, this.stream_id, candidate, this.#offer)
    this.#reportEvent(this.#way.candidate)
    this.#report(`, raw ice : ${JSON.stringify(candidate)}`, this.#way.candidateCode)
  }

  async set_remote_answer(signal: RemoteSignal): Promise<void> {
    this.#report(`, receive remote sdp : ${JSON.stringify(signal)}`, this.#way.offerCode)
    this.#reportEvent(this.#way.answer)
    if (signal.type !== WebrtcSignalingType.ST_SDP_ANSWER || !this.#peer_connection) return
    const answer = { type: 'answer' as const, sdp: this.#limit(signal.sdp_info.sdp) }
    this.#report(`, try start set remote answer : ${JSON.stringify(answer)}`, this.#way.offerCode)
    const description = this.#peer_connection.setRemoteDescription(answer)
    this.#answered = this.#describe(description, ', set remote answer success')
    await this.#answered
  }

  #limit(sdp: string): string {
    const given = this.stream_config_parser?.get_video_config_info()
    const minimum = this.#min_bit_rate || given?.min_video_bit_rate || 0
    const maximum = this.#max_bit_rate || given?.max_video_bit_rate || 0
    if (!minimum && !maximum) return sdp
    const limited = update_bandwidth_restriction(sdp, minimum, maximum)
    ZvrtcLogger.log('modified answer : ', limited)
    return limited
  }

  async set_remote_candidate(signal: RemoteSignal): Promise<void> {
    const text = `, receive remote raw candidate :${JSON.stringify(signal)}`
    this.#report(text, this.#way.candidateCode)
    this.#reportEvent(this.#way.remoteCandidate)
    if (signal.type !== WebrtcSignalingType.ST_ICE_CANDIDATE) return
    const { sdp, sdp_mline_index: index = 0 } = signal.sdp_info
    if (await this.#addCandidate({ candidate: sdp.slice(2) }, signal)) return
    // Browsers want to know the medium. They don't know the generation at the end.
    const candidate = `candidate:${index}${sdp.slice(12, -13)}`
    ZvrtcLogger.log('modifed candidate: ', candidate)
    await this.#addCandidate({ candidate, sdpMid: String(index), sdpMLineIndex: index }, signal)
  }

  async #addCandidate(init: RTCIceCandidateInit, signal: RemoteSignal): Promise<boolean> {
    try {
      const candidate = new RTCIceCandidate(init)
      const text = `, remote modified candidate :${JSON.stringify(init)}`
      this.#report(text, this.#way.candidateCode)
      await this.#peer_connection?.addIceCandidate(candidate)
      this.#report(', add ice candidate success')
      return true
    } catch (error) {
      ZvrtcLogger.log('failed to add ICE Candidate: ', error, signal)
      const text = `, failed to add ICE Candidate, error : ${error}`
      this.#report(text, L_CODE_WEBRTC, LogLevel.LOG_ERROR)
      return false
    }
  }

  async #on_ice_state_change(event: Event) {
    const state = this.#peer_connection?.iceConnectionState
    if (!state) return
    ZvrtcLogger.log('ICE state: ', state)
    this.#report(`, on_ice_state_change :${JSON.stringify(event)}`)
    this.#report(`, ICE state: ${state}`)
    if (state === 'connected') this.#reportEvent(this.#way.ready)
    // The line can stand before the browser has told of the media.
    await this.#answered
    if (this.#is_closed) return
    const outcome = OUTCOMES[state]
    if (outcome && !this.#raise(outcome)) ZvrtcLogger.log('get cb failed')
  }

  #on_connection_state_change() {
    const state = this.#peer_connection?.connectionState
    if (!state) return
    ZvrtcLogger.log('pc.connectionState : ', state)
    if (state === 'failed') this.#raise('failed', ', on_connection_state failed')
  }

  #raise(outcome: Outcome, cause = ''): boolean {
    const { verb } = this.#way
    const level = outcome === 'failed' ? LogLevel.LOG_ERROR : LogLevel.LOG_NORMAL
    this.#report(`, ${verb} stream ${outcome}${cause}`, L_CODE_WEBRTC, level)
    const { stream_id, info } = this
    return this.#callbacks.call(`${verb}_${outcome}`, this.#zvrtc_stream, stream_id, info, this)
  }

  /** Of the video that is sent, in kbit/s. */
  async set_bandwidth({ bit_rate }: { bit_rate?: number | 'unlimited' }): Promise<void> {
    if (!bit_rate || !this.#peer_connection) return
    const sender = this.get_sender(this.#peer_connection, 'video')
    if (sender) await limitSender(sender, bit_rate)
    else ZvrtcLogger.log('get sender failed')
  }

  /**
   * Sends an offer by itself, without publishing or subscribing anew.
   * @offered
   */
  send_sdp(offer: Offer): void {
    this.#signal('sdp', { sdp: textToBytes(offer.sdp), sdp_mid: undefined, sdp_mline_index: 0 })
  }

  /**
   * Sends one more candidate.
   * @offered
   */
  send_ice(candidate: string, sdp_mid: string, sdp_mline_index: number): void {
    const sdp_info = { sdp: textToBytes(candidate), sdp_mid: textToBytes(sdp_mid), sdp_mline_index }
    this.#signal('ice', sdp_info)
  }

  #signal(name: 'sdp' | 'ice', sdp_info: SdpInfo) {
    const { user_id, room_id } = this.user
    const { base_info } = this
    const stream_id = this.stream_id ?? ''
    const subscriber_id = this.is_publisher ? '' : String(user_id)
    const signal = { user_id, room_id, stream_id, subscriber_id, sdp_info, base_info }
    const code = name === 'sdp' ? this.#way.offerCode : this.#way.candidateCode
    const { stream_server_id } = this.server
    sendSignal(this.websock_client, stream_server_id, name, signal, (text, isFailed) =>
      this.#report(text, code, isFailed ? LogLevel.LOG_ERROR : LogLevel.LOG_NORMAL),
    )
  }

  /**
   * Media that are captured for the connection's sake alone.
   * @offered
   */
  async add_fake_stream(): Promise<void> {
    const stream = new ZvrtcStream()
    this.#fake_stream = stream
    stream.createStream(this.spec)
    stream.set_is_real_stream(false)
    await stream.init()
    this.#report('subscriber fake stream choose add track method')
    const media = stream.media_stream
    if (media) for (const track of media.getTracks()) this.#peer_connection?.addTrack(track, media)
  }

  /** @offered */
  remove_fake_media_stream(): void {
    this.#report('subscriber fake stream choose remove track method')
    const connection = this.#peer_connection
    for (const sender of connection?.getSenders() ?? []) connection?.removeTrack(sender)
  }

  /** @offered */
  do_simulcast(): void {
    if (!this.is_publisher || !this.#enable_svc) return
    if (!this.#peer_connection || !this.#media_stream) return
    addLayers(this.#peer_connection, this.#media_stream)
    ZvrtcLogger.log('enable simulcast')
  }

  /** @offered */
  set_sender_params(): void {
    const sender = this.get_sender(this.#peer_connection, 'video')
    if (!sender) return
    const parameters = { ...sender.getParameters(), encodings: LAYERS }
    ZvrtcLogger.log('parameters : ', parameters)
    sender
      .setParameters(parameters)
      .catch((error) => ZvrtcLogger.log('setParameters failed : ', error))
  }

  /** Ends the stream as well. */
  stop(): void {
    this.#zvrtc_stream?.stop()
    this.close()
  }

  /** Leaves the stream to whoever has it. Nothing is raised from now on. */
  close(): void {
    ZvrtcLogger.log('stop conn : ', this.stream_id)
    this.#is_closed = true
    this.#callbacks.clear()
    this.#zvrtc_stream = null
    this.#fake_stream?.stop()
    this.#fake_stream = null
    this.#peer_connection?.close()
    this.#peer_connection = null
  }

  #report(text: string, code: LogNameCode = L_CODE_WEBRTC, level?: LogLevel) {
    const prefix = `${this.#way.name}, stream_id : ${this.stream_id}`
    LogReporterApi.report_log(prefix + text, code, level)
  }

  #reportEvent(event: LinkMicKeyEvent) {
    LogReporterApi.report_link_key_event(this.base_info, event, this.stream_id ?? undefined)
  }
}
