/*
 * Puts one object in front of the functions under manager/, to which it passes the current client,
 * its state or a stream. That client is the only state held here. Calls that make up a visit fetch
 * it through a getter that throws when there is none, while the others then quietly do nothing or
 * return undefined or null. The option setters write into the settings of the current client, so
 * they have an effect only after `createClient`.
 */
import type { VoiceError } from '#common/voice/errors'
import type { VoiceEnvironment } from './config'
import { LogReporterApi } from './log-reporter'
import { set_audio_mode, start_audio_mix, stop_audio_mix } from './manager/capturing'
import type { ClientEvents } from './manager/events'
import { init } from './manager/initialising'
import { join } from './manager/joining'
import { leave } from './manager/leaving'
import { Manager } from './manager/manager'
import { mute_voice, unmute_voice } from './manager/muting'
import {
  get_remote_user_audio_volume,
  set_audio_output_deviceid,
  set_remote_user_audio_volume,
  update_channel_volume,
  update_player,
} from './manager/playing'
import { create_stream, publish } from './manager/publishing'
import { get_stats } from './manager/quality-report'
import { send_remote_command } from './manager/remote-control'
import { type AdditionalInfo, set_additional_info } from './manager/settings'
import type { Settings } from './manager/state'
import { subscribe } from './manager/subscribing'
import type { StreamSpec } from './media/constraints'
import type { PlayerStyle } from './media/player'
import type { ZvrtcStream } from './media/stream'

/**
 * Both forms are accepted for every id, and they are passed on as they come, without a conversion
 * here.
 */
type Id = number | string
type Success = () => void
type Failure = (error: VoiceError) => void

/**
 * A user's way into voice rooms. Each visit begins with `createClient`. Then come the handlers and
 * the settings, `init`, `join`, `createStream` and `publish`, a `subscribe` for each "stream-added",
 * and `leave`, which ends the client.
 */
export class RuvovOrorarApi {
  /**
   * Undefined until `createClient`. Nothing in this class clears it, so it still refers to the old
   * client after `leave`.
   */
  client?: Manager

  /**
   * For calls that make no sense without a client. `join`, `leave`, `publish` and `subscribe`
   * aren't async functions, so this error is thrown at the caller directly and doesn't arrive as a
   * rejected promise.
   */
  get #manager(): Manager {
    if (this.client) return this.client
    throw new Error('There is no voice client yet: createClient makes one')
  }

  /**
   * A second call swaps the client without leaving the room of the former one, so `leave` belongs
   * before it. Settings made through this object stay with the former client.
   */
  createClient(env?: VoiceEnvironment): void {
    this.client = new Manager(env)
  }

  /**
   * The handler is registered with the current client, so it has to be set again after another
   * `createClient`.
   */
  on<Name extends keyof ClientEvents>(event: Name, handler: ClientEvents[Name]): void {
    this.#manager.events.set(event, null, handler)
  }

  init(
    app_id: Id,
    biz_type: Id,
    tracer_id: Id,
    user_id: Id,
    channel_id: Id,
    user_roomid: Id,
    success?: Success,
    failure?: Failure,
  ): void {
    // The six ids share one type, so the compiler can't notice two that are swapped. Naming them
    // here ends the dependence on their order.
    const identity = { app_id, biz_type, tracer_id, user_id, channel_id, user_roomid }
    init(this.#manager, identity, { success, failure })
  }

  /** The token isn't used. */
  join(_token: unknown, channel_id: Id, user_id: Id, success?: Success, failure?: Failure) {
    return join(this.#manager, channel_id, user_id, { success, failure })
  }

  /** Completes once the service knows. */
  leave(error_msg?: string): Promise<void> {
    return leave(this.#manager, error_msg)
  }

  createStream(spec: StreamSpec): ZvrtcStream {
    return create_stream(this.#manager, spec)
  }

  publish(stream: ZvrtcStream, failure?: Failure): Promise<void> {
    return publish(this.#manager, stream, failure)
  }

  subscribe(stream: ZvrtcStream, failure?: Failure): Promise<void> {
    return subscribe(this.#manager, stream, failure)
  }

  /** Others hear the user only once he is not muted. */
  muteVoice(): void {
    if (this.client) mute_voice(this.client)
  }

  unMuteVoice(): void {
    if (this.client) unmute_voice(this.client)
  }

  /**
   * Muting is volume 0. The former volume isn't kept here, so whoever unmutes has to give one.
   */
  muteChannel(channel_id: Id): void {
    this.unmuteChannel(channel_id, 0)
  }

  /** Volumes go from 0 to 100. */
  unmuteChannel(channel_id: Id, volume: number): void {
    if (this.client) update_channel_volume(this.client, channel_id, volume)
  }

  setRemoteUserAudioVolume(user_id: Id, volume: number): void {
    if (this.client) set_remote_user_audio_volume(this.client, user_id, volume)
  }

  /**
   * Undefined also stands for "no client yet".
   */
  getRemoteUserAudioVolume(user_id: Id): number | undefined {
    return this.client && get_remote_user_audio_volume(this.client, user_id)
  }

  setAudioOutputDeviceId(device_id: string): number | undefined {
    return this.client && set_audio_output_deviceid(this.client, device_id)
  }

  setAudioMode(mode: number): void {
    if (this.client) set_audio_mode(this.client, mode)
  }

  /** @offered */
  startAudioMix(desktop_stream: MediaStream | undefined): void {
    if (this.client) start_audio_mix(this.client, desktop_stream)
  }

  /** @offered */
  stopAudioMix(): void {
    if (this.client) stop_audio_mix(this.client)
  }

  /** @offered */
  sendRemoteCommand(command: string): void {
    if (this.client) send_remote_command(this.client, command)
  }

  /** @offered */
  updatePlayer(config: { video: boolean }, user_id: Id, id: string, style?: PlayerStyle): void {
    if (this.client) update_player(this.client, config, user_id, id, style)
  }

  /**
   * The client only decides whether there is an answer at all; the figures come from the stream
   * that is passed in.
   */
  async getStats(stream: ZvrtcStream): Promise<{ frame_rate: number } | null> {
    return this.client ? get_stats(stream) : null
  }

  setAdditionalInfo(info: AdditionalInfo): void {
    if (this.client) set_additional_info(this.client.state, info)
  }

  /**
   * The same call under a second name, for callers that use the other spelling.
   */
  set_additional_info(info: AdditionalInfo): void {
    this.setAdditionalInfo(info)
  }

  /**
   * In kbit/s, of the video.
   * @offered
   */
  setBandwidth(bandwidth: { bit_rate?: number | 'unlimited' }): void {
    // Acts on the publishing connection of this moment. Without one the value is dropped, since it
    // isn't put into the settings.
    this.client?.state.local_peer_connection?.set_bandwidth(bandwidth)
  }

  /** @offered */
  setStreamServerId(stream_server_id: number): void {
    // An id of 0 is ignored, so a server that was once set can't be unset with it.
    if (stream_server_id) this.#set({ stream_server_id })
  }

  /** In kbit/s, of the video. What is 0 stays as it was. */
  setVideoProfile({ min_bit_rate, max_bit_rate }: Partial<BitRates> = {}): void {
    // Each limit is stored on its own: { min_bit_rate: 300.7 } sets the minimum to 300 and leaves
    // the maximum alone.
    if (min_bit_rate) this.#set({ min_bit_rate: Math.trunc(min_bit_rate) })
    if (max_bit_rate) this.#set({ max_bit_rate: Math.trunc(max_bit_rate) })
  }

  /**
   * Of connections that are made from now on, as all that follows.
   * @offered
   */
  updateSpec(spec: StreamSpec): void {
    this.#set({ spec })
  }

  /**
   * Replaces the spec for what is received.
   * @offered
   */
  setSubscribeConfig(config: Partial<StreamSpec> | undefined): void {
    if (!config) return
    LogReporterApi.report_log(`set_subscribe_config:${JSON.stringify(config)}`)
    // A direction that isn't named is switched off, not left as it was: { audio: true } gives
    // audio true and video false.
    this.#set({ subscribe_config: { audio: !!config.audio, video: !!config.video } })
  }

  /** @offered */
  setGoogCpuOveruseDetection(goog_cpu_overuse_detection: boolean): void {
    this.#set({ goog_cpu_overuse_detection })
  }

  /** @offered */
  setEnableSvc(enable_svc: boolean): void {
    this.#set({ enable_svc })
  }

  /** @offered */
  setLayout(layout: { enable_video?: boolean } | undefined): void {
    const { AUDIO_PLAYER, VIDEO_PLAYER } = Manager.RTC_PLAYER_TYPE
    // Without a layout the player type stays. An empty layout does change it, to the audio player.
    if (layout) this.#set({ player_type: layout.enable_video ? VIDEO_PLAYER : AUDIO_PLAYER })
  }

  /** @offered */
  setIsPlayerDisplay(is_player_display: boolean): void {
    this.#set({ is_player_display })
  }

  /**
   * Whether only those with a microphone and a speaker may join.
   * @offered
   */
  setIsDetectDevices(is_detect_devices: boolean): void {
    this.#set({ is_detect_devices })
  }

  /**
   * How the user's voice is detected from the next `publish` on.
   * @offered
   */
  setVadDetect(is_vad_detect: boolean): void {
    this.#set({ is_vad_detect })
  }

  /** @offered */
  setVolumeThreshold(volume_instant_threshold: number): void {
    this.#set({ volume_instant_threshold })
  }

  /**
   * In seconds.
   * @offered
   */
  setDetectInterval(detect_interval: number): void {
    // Stored as given, with no check of the range. The same holds for the count and the threshold.
    this.#set({ detect_interval })
  }

  /** @offered */
  setDetectCount(detect_count: number): void {
    this.#set({ detect_count })
  }

  /**
   * Does nothing.
   * @offered
   */
  getRecordingDevices(): void {}

  /**
   * Merges into the settings object in place, so whoever holds that object sees the change, and
   * keys that aren't named stay. A key given as undefined does overwrite the old value. Without a
   * client the settings are lost and not kept for a later one.
   */
  #set(settings: Partial<Settings>) {
    if (this.client) Object.assign(this.client.state.settings, settings)
  }
}

/**
 * Picked from `Settings`, so the parameter of `setVideoProfile` follows the type of what it
 * stores.
 */
type BitRates = Pick<Settings, 'min_bit_rate' | 'max_bit_rate'>
