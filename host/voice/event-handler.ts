/*
 * Receives the callbacks of an engine and hands them to its RtcConnection, as events for the page,
 * as the answer to a join that waits, or as a change of the connected state. Neither class keeps
 * more than the connection; whether some callbacks get through depends on its isConnected and
 * isConnectedReady. Callbacks without any effect are just logged.
 */
import { KickType, type VoiceAudioObserver, type VoiceEventHandler } from '#common/engines/voice'
import { ZvrtcDefine } from '#common/voice/errors'
import { loginRecord } from '../signin/login-record'
import type { RtcConnection } from './rtc-connection'
import { voiceLog } from './voice-log'

const TOKEN_EXPIRED = 40010
const PUBLISH_FAILED = [800010, 80009, 80005]

const { ERR_JOIN_CHANNEL_FAILED, ERR_JOIN_CHANNLE_SERVER_FAILED } = ZvrtcDefine.ErrorCode

const KICKS = new Map<number, 'device-change' | 'channel-switch' | 'repeated-join' | ForcedLeave>([
  [KickType.KT_FORCE_USER, 'force-leave-channel'],
  [KickType.KT_FORCE_CHANNEL, 'force-channel-leave-channel'],
  [KickType.KT_DEVICE_CHANGE, 'device-change'],
  [KickType.KT_CHANNEL_SWITCH, 'channel-switch'],
  [KickType.KT_REPEATED_JOIN, 'repeated-join'],
])
type ForcedLeave = 'force-leave-channel' | 'force-channel-leave-channel'

/** A callback that only leaves a line in the log. */
const logged =
  (name: string) =>
  (...values: unknown[]) =>
    voiceLog.info(name, ...values)

/** Turns what an engine tells of its connection into events for the page. */
export class RtcEngineEventHandler implements VoiceEventHandler {
  readonly #connection: RtcConnection

  constructor(connection: RtcConnection) {
    this.#connection = connection
  }

  on_error(err: number, msg: string) {
    const connection = this.#connection
    // An expired token must not settle a join that waits: the join stays open while the token is
    // renewed, and may still succeed.
    if (err === TOKEN_EXPIRED) {
      this.#renewToken()
      return
    }
    // An err of 0 is no failure, and once connected there is no join to refuse. If the service
    // refuses, its own text goes to the page as err_msg; another code, such as 3, is replaced by
    // the general ERR_JOIN_CHANNEL_FAILED.
    if (!connection.isConnected && err !== 0) {
      const refusal = { ...ERR_JOIN_CHANNLE_SERVER_FAILED, err_msg: msg }
      connection.settleJoin(err === refusal.err_code ? refusal : ERR_JOIN_CHANNEL_FAILED)
    }
    // Apart from the join: before the connection stands, a code such as 80009 both settles the
    // join and tells of the failed publishing.
    if (PUBLISH_FAILED.includes(err)) connection.emitEvent('publish-failed', {})
    voiceLog.info('on_error', err, msg)
  }

  on_connection_lost() {
    voiceLog.info('on_connection_lost')
    this.#connection.emitEvent('send-delay', { status: 1, send_rtt: 0 })
    this.#connection.emitEvent('websock-closed', {})
    // This also ends isConnectedReady, so that the comings and goings of others are no longer
    // told.
    this.#connection.toggleRtcConnectStatus(false)
  }

  /** The page hears of it before its request is answered. */
  on_join_channel_success(channel: unknown, uid: unknown) {
    voiceLog.info('on_join_channel_success', channel, uid)
    // Comes first, so that an error from now on no longer counts as a refused join.
    this.#connection.toggleRtcConnectStatus(true)
    this.#connection.emitEvent('on_join_channel_success', { channel, uid })
    this.#connection.settleJoin({ err_code: 0 })
  }

  /**
   * Ends the wait that follows a leave. Without this call the connection ends as well, but only
   * after 6 s.
   */
  on_leave_channel() {
    voiceLog.info('on_leave_channel')
    this.#connection.onLeaveChannel()
  }

  on_remote_user_joined(uid: unknown) {
    voiceLog.info('on_remote_user_joined', uid)
    // The connection is ready one second after the join. Until then the engine reports those who
    // were in the channel before, and the page shouldn't take them for newcomers.
    if (!this.#connection.isConnectedReady) return
    this.#connection.emitEvent('remote_user_joined', { uid: Number(uid) })
  }

  /**
   * One departure is told under two event names, and both are held back in the first second.
   */
  on_remote_user_leaved(uid: unknown) {
    voiceLog.info('on_remote_user_leaved', uid)
    if (!this.#connection.isConnectedReady) return
    this.#connection.emitEvent('peer-leave', { uid: Number(uid) })
    this.#connection.emitEvent('remote_user_leaved', { uid: Number(uid) })
  }

  /**
   * Not held back in the first second, so that the page also learns the state of those who were
   * there before.
   */
  on_remote_user_mute_audio(uid: unknown, muted: boolean) {
    voiceLog.info('on_remote_user_mute_audio', uid, muted)
    const eventName = muted ? 'remote-user-mute' : 'remote-user-unmute'
    this.#connection.emitEvent(eventName, { uid: Number(uid) })
  }

  /**
   * The connection counts as lost whatever the reason. One that KICKS doesn't know, such as 0 or
   * 6, tells the page nothing more.
   */
  on_leave_by_sys(reason: unknown) {
    voiceLog.info('on_leave_by_sys', reason)
    this.#connection.toggleRtcConnectStatus(false)
    const eventName = KICKS.get(Number(reason))
    if (eventName) this.#connection.emitEvent(eventName, reason)
  }

  on_audio_mute_by_sys() {
    voiceLog.info('on_audio_mute_by_sys')
    this.#connection.emitEvent('force-mute', {})
  }

  on_channel_audio_mute_by_sys() {
    this.#connection.emitEvent('force-channel-mute', {})
    voiceLog.info('on_channel_audio_mute_by_sys')
  }

  /**
   * A state other than 0 means that the service refused. An unmute answered with 10007 closes the
   * microphone again, a refused mute changes nothing, and the page hears of the answer in each
   * case.
   */
  on_mute_audio_resp(isMute: boolean, state: number, msg: string) {
    voiceLog.info('on_mute_audio_resp', isMute, state, msg)
    // It was opened before the service was asked, and nobody would hear it.
    if (!isMute && state !== 0) this.#connection.engine.muteLocalAudioStream(true)
    this.#connection.emitEvent('on_mute_audio_resp', { isMute, state, msg })
  }

  /** Comes too often for the log. */
  on_rtc_statistics() {}

  /**
   * The text in brackets is what the log shows. It is a plain string and doesn't follow when a
   * field is renamed.
   */
  on_event = logged('on_event')
  on_info = logged('on_info')
  on_warning = logged('on_warning')
  on_adapt_video_param = logged('on_adapt_video_param')
  on_remote_user_mute_state = logged('on_remote_user_mute_state')
  on_remote_user_mute_video = logged('on_remote_user_mute_video')
  on_mute_stream = logged('on_mute_stream')
  on_unmute_stream = logged('on_unmute_stream')
  onUserMuteAudio = logged('onUserMuteAudio')
  onUserMuteVideo = logged('onUserMuteVideo')
  onNetworkQuality = logged('onNetworkQuality')
  onStreamPublished = logged('onStreamPublished')
  onClientRoleChanged = logged('onClientRoleChanged')
  onMuteAudioByAdmin = logged('onMuteAudioByAdmin')
  on_user_stream_changed = logged('on_user_stream_changed')
  on_set_audio_prcoess_result = logged('on_set_audio_prcoess_result')
  on_remote_user_audio_status = logged('on_remote_user_audio_status')
  on_remote_user_video_status = logged('on_remote_user_video_status')
  on_unpublish_stream = logged('on_unpublish_stream')
  on_unsubscribe_stream = logged('on_unsubscribe_stream')
  on_end_event = logged('on_end_event')
  on_subscribe_channel = logged('on_subscribe_channel')
  on_unsubscribe_channel = logged('on_unsubscribe_channel')
  on_audio_gain_over_flow = logged('on_audio_gain_over_flow')

  /**
   * Takes the token of the stored login, not the one that the page sent with its request. on_error
   * doesn't wait for it.
   */
  async #renewToken() {
    const { jwt_token } = await loginRecord.read()
    this.#connection.renewToken(jwt_token)
  }
}

/**
 * Passes the figures on as they come and without a line in the log. The page's names differ a
 * little: onMixVolumes becomes onAudioMixVolumes.
 */
export class AudioFrameObserver implements VoiceAudioObserver {
  readonly #connection: RtcConnection

  constructor(connection: RtcConnection) {
    this.#connection = connection
  }

  onMixVolumes(volumes: Record<string, number>) {
    this.#connection.emitEvent('onAudioMixVolumes', volumes)
  }

  onRemoteNetDelay(delays: Record<string, number>) {
    this.#connection.emitEvent('onAudioRemoteNetDelay', delays)
  }

  onNetLostRate(rate: number) {
    this.#connection.emitEvent('onAudioNetLostRate', rate)
  }
}
