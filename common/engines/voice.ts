/**
 * The closed voice engine's library, as far as the host uses it. Ids cross as 64-bit integers; what
 * the engine reports of them is decimal text or a number.
 */
export interface VoiceLibrary {
  /** Once in a process, before everything else. */
  InitRtc(logLevel: (typeof RtcLogLevel)[keyof typeof RtcLogLevel]): void
  UninitRtc(): void
  createZervaRtcEngine(): VoiceEngine | undefined
  destroyZervaRtcEngine(engine: VoiceEngine): void
  getZervaRtcVersin(): string
  /** Names of the microphones by their ids. */
  getAudioRecordDevices(): Record<string, string>
  getAudioPlayerDevices(): Record<string, string>
}

export const RtcLogLevel = { INFO: 0, WARNING: 1, ERROR: 2, FATAL: 3 } as const

export const STREAM_CONTROL_TYPE = {
  PUBLISH_STREAM: 0,
  UN_PUBLISH_STREAM: 1,
  SUBSCRIBE_STREAM: 2,
  UN_SUBSCRIBE_STREAM: 3,
} as const

export const KickType = {
  KT_INVALID: 0,
  KT_FORCE_USER: 1,
  KT_FORCE_CHANNEL: 2,
  KT_DEVICE_CHANGE: 3,
  KT_CHANNEL_SWITCH: 4,
  KT_REPEATED_JOIN: 5,
} as const

/** What the engine is told of the user, his computer and where he wants to talk. */
export interface RtcEngineContext {
  eventHandler: VoiceEventHandler
  appVersion: string
  appENV: string
  appId: string
  channelId: bigint
  nickName: string
  tracerId: string
  uid: bigint
  /** Release of the operating system. */
  deviceName: string
  netType: number
  biz_type: number
  displayType: number
  role: string
  cdn_url: string
  logDir: string
  /** File of the model that tells voices from noise. */
  mnn_url: string
  rid: bigint
  token: string
}

/** One connection's engine. Where a result is used, 0 is success. */
export interface VoiceEngine {
  setClientRole(role: number): void
  init(context: RtcEngineContext): number
  set_biz_type(bizType: number, role: string, first: boolean, second: boolean): void
  SetDefaultPlayDevice(): unknown
  SetDefaultRecoderDevice(): unknown
  getAudioPlayers(): unknown
  get_media_engine(): {
    registerAudioFrameObserver(observer: VoiceAudioObserver): void
    registerVideoFrameObserver(observer: object): void
  }
  enable_audio(): void
  disable_audio(): void
  enable_video(): void
  disable_video(): void
  setDid(deviceId: string): void
  /** Up to 300. */
  SetMicVol(volume: number): unknown
  /** Up to 100. */
  SetSpeakerVol(volume: number): unknown
  setAudioProcessMode(mode: number): unknown
  enablePublishStream(publish: boolean): void
  /** 0 means only that it tries: what came of it is told to the event handler. */
  join_channel(token: string, channelId: bigint, info: string, uid: bigint): number
  re_join_channel(token: string, channelId: bigint, info: string, uid: bigint): unknown
  /** Ends with `on_leave_channel`. */
  leave_channel2(code: number, reason: string): void
  unregister_event_handler(): void
  destroy(isSync: boolean): void
  muteLocalAudioStream(mute: boolean): unknown
  /** What came of them is told by `on_mute_audio_resp`. */
  MuteStream(roomId: bigint, uid: bigint, type: number): void
  UnMuteStream(roomId: bigint, uid: bigint, type: number): void
  getRemoteUserVols(uid: bigint): number
  setRemoteUserVols(volumes: Record<string, number>): unknown
  /** By the engine's own name. */
  SetRecoderDevice(name: string): void
  SetPlayDevice(name: string): void
  StreamControl(
    type: (typeof STREAM_CONTROL_TYPE)[keyof typeof STREAM_CONTROL_TYPE],
    uid: bigint,
  ): void
  renew_token(token: string): void
}

type Uid = number | string | bigint

/** What the engine tells, on the main loop. */
export interface VoiceEventHandler {
  on_event(err: unknown, msg: unknown): void
  on_info(info: unknown, msg: unknown): void
  on_warning(warn: unknown, msg: unknown): void
  on_error(err: number, msg: string): void
  on_connection_lost(): void
  on_join_channel_success(channel: unknown, uid: Uid): void
  on_adapt_video_param(width: number, height: number): void
  on_leave_channel(): void
  on_remote_user_joined(uid: Uid): void
  on_remote_user_mute_state(uid: Uid, mute_video: boolean, mute_audio: boolean): void
  on_remote_user_leaved(uid: Uid): void
  on_remote_user_mute_audio(uid: Uid, muted: boolean): void
  on_remote_user_mute_video(uid: Uid, muted: boolean): void
  on_mute_stream(error_code: number, result: unknown): void
  on_unmute_stream(error_code: number, result: unknown): void
  onUserMuteAudio(uid: Uid, muted: boolean): void
  onUserMuteVideo(uid: Uid, muted: boolean): void
  onNetworkQuality(uid: Uid, txQuality: number, rxQuality: number): void
  onStreamPublished(url: string, error: number): void
  onClientRoleChanged(uid: Uid, old_role: number, new_role: number): void
  onMuteAudioByAdmin(uid: Uid, mute: boolean): void
  on_user_stream_changed(uid: Uid, mute: boolean): void
  /** The reason is one of `KickType`. */
  on_leave_by_sys(reason: unknown): void
  on_audio_mute_by_sys(): void
  on_channel_audio_mute_by_sys(): void
  on_mute_audio_resp(isMute: boolean, state: number, msg: string): void
  on_set_audio_prcoess_result(modet: number, result: unknown): void
  on_rtc_statistics(
    send_bytes: number,
    bitrate: number,
    packet_lost: number,
    loss_rate: number,
  ): void
  on_remote_user_audio_status(uid: Uid, status: number): void
  on_remote_user_video_status(uid: Uid, status: number): void
  on_unpublish_stream(channelId: unknown, userId: Uid): void
  on_unsubscribe_stream(channelId: unknown, userId: Uid): void
  on_end_event(channel_id: unknown, event_code: number): void
  on_subscribe_channel(error_code: number, result: unknown): void
  on_unsubscribe_channel(error_code: number, result: unknown): void
  on_audio_gain_over_flow(mic_current_audio_gain: number): void
}

/** What the engine measures, by uid: volumes up to 100, delays in milliseconds. */
export interface VoiceAudioObserver {
  onMixVolumes(volumes: Record<string, number>): void
  onRemoteNetDelay(delays: Record<string, number>): void
  onNetLostRate(rate: number): void
}
