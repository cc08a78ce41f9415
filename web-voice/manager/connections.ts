import { type VoiceError, ZvrtcDefine } from '#common/voice/errors'
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import {
  LogLevel,
  LogNameCode,
  type SdpInfo,
  type WebRtcSignal,
  WebrtcSignalingType,
} from '#common/voice/signalling/schema.js'
import { toJson } from '../json'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import { ZvrtcConnection } from '../media/connection'
import type { ZvrtcStream } from '../media/stream'
import type { RpcClient } from '../signalling/rpc-client'
import type { Manager } from './manager'
import { applyVolumes, update_player_impl } from './playing'
import { send_remote_command_end, send_remote_command_start } from './remote-control'
import { unpublish_stream, unsubscribe_stream } from './requests'
import { newTotals } from './rules/statistics'
import { isAudioChannel, isRemoteControl, type ManagerState } from './state'

const { ST_SDP_ANSWER, ST_ICE_CANDIDATE } = WebrtcSignalingType

/** Until the service has answered, only leaving closes it. */
function create_peer_connection(
  manager: Manager,
  client: RpcClient,
  stream: ZvrtcStream,
): ZvrtcConnection {
  const { state } = manager
  const { settings, user_info, stream_server_id } = state
  const isPublisher = stream.getIsPublisher()
  const connection = new ZvrtcConnection(
    isPublisher,
    isPublisher ? null : stream.getStreamId(),
    client,
    { stream_server_id },
    user_info,
    (!isPublisher && settings.subscribe_config) || settings.spec,
    manager.base_info,
    manager.stream_config_parser,
    stream.getInfo(),
  )
  state.unanswered_connections.add(connection)
  connection.set_goog_cpu_overuse_detection(settings.goog_cpu_overuse_detection)
  connection.set_enable_svc(settings.enable_svc)
  connection.create_peer_connection()
  listen(manager, connection, stream)
  if (isPublisher) {
    state.local_peer_connection = connection
    connection.set_bit_rate(settings.min_bit_rate, settings.max_bit_rate)
  }
  connection.add_stream(stream)
  return connection
}

function listen(manager: Manager, connection: ZvrtcConnection, stream: ZvrtcStream) {
  const { state, events } = manager
  const uid = Number(stream.getUserId())
  const connected = (event: 'stream-published' | 'stream-subscribed') => () => {
    const stream_id = connection.get_stream_id() ?? ''
    state.ready_stream_map.set(uid, stream)
    update_player_impl(manager, stream)
    if (state.stream_id_to_notify_set.has(stream_id)) return
    state.stream_id_to_notify_set.add(stream_id)
    if (!stream.getIsPublisher()) {
      applyVolumes(manager)
      if (isRemoteControl(state)) send_remote_command_start(manager)
    }
    events.call(event, { stream, stream_id, uid })
  }
  const failed = (event: 'publish-failed' | 'subscribe-failed') => () => {
    const stream_id = connection.get_stream_id() ?? ''
    if (state.peer_connection_map.has(stream_id)) events.call(event, { stream, stream_id, uid })
    if (!stream.getIsPublisher()) remove_stream(manager, stream_id)
  }
  connection.on('publish_ready', null, connected('stream-published'))
  connection.on('subscribe_ready', null, connected('stream-subscribed'))
  connection.on('publish_failed', null, failed('publish-failed'))
  connection.on('subscribe_failed', null, failed('subscribe-failed'))
  connection.on('publish_disconnected', null, () => {
    const { IN_CONNECTING } = ZvrtcDefine.SendDelayStatus
    if (isAudioChannel(state)) events.call('send-delay', { status: IN_CONNECTING, send_rtt: -1 })
  })
}

/** This end of a connection, with the first candidate that the browser found. */
type OwnEnd = ReturnType<typeof ownEnd>

/**
 * Makes an offer for the stream, and the request once there is a candidate. Tells whether there is
 * an offer; there is none either after the client has left.
 */
export async function offer(
  manager: Manager,
  stream: ZvrtcStream,
  failure: ((error: VoiceError) => void) | undefined,
  request: (connection: ZvrtcConnection, end: OwnEnd) => void,
): Promise<boolean> {
  const client = manager.websock_client
  if (!client || manager.state.is_closed) return false
  const connection = create_peer_connection(manager, client, stream)
  const candidate = new Promise<RTCIceCandidate>((resolve) =>
    connection.on('ice-candidate', null, (_isPublisher, _id, candidate) => resolve(candidate)),
  )
  const description = await connection.create_offer()
  if (connection.is_closed()) return false
  if (!description) {
    giveUp(manager, connection)
    failure?.(ZvrtcDefine.ErrorCode.ERR_CREATE_OFFER_FAILED)
    return false
  }
  candidate.then((candidate) => request(connection, ownEnd(description, candidate)))
  return true
}

const ownEnd = (
  { sdp = '' }: RTCSessionDescriptionInit,
  { candidate, sdpMid, sdpMLineIndex }: RTCIceCandidate,
) => ({
  sdp_info: { sdp: textToBytes(sdp) },
  ice_candidates: [
    {
      sdp: textToBytes(candidate),
      sdp_mid: textToBytes(sdpMid ?? ''),
      sdp_mline_index: sdpMLineIndex ?? 0,
    },
  ],
})

/** Ends a connection that came to nothing. The user's own stream can be published again. */
export function giveUp({ state }: Manager, connection: ZvrtcConnection): void {
  state.unanswered_connections.delete(connection)
  if (connection.get_is_publisher_flag()) connection.close()
  else connection.stop()
}

/** Takes the service's end, and files the connection under its stream. */
export function link(
  { state }: Manager,
  connection: ZvrtcConnection,
  stream_id: string,
  answer: { sdp_info: SdpInfo | undefined; ice_candidates: SdpInfo[] },
): void {
  if (!answer.sdp_info?.sdp) {
    ZvrtcLogger.log('invalid sdp, resp : ', answer)
    return
  }
  connection.set_remote_answer(signalOf(ST_SDP_ANSWER, answer.sdp_info))
  for (const candidate of answer.ice_candidates) {
    connection.set_remote_candidate(signalOf(ST_ICE_CANDIDATE, candidate))
  }
  state.unanswered_connections.delete(connection)
  state.peer_connection_map.set(stream_id, connection)
  state.stream_totals.set(stream_id, newTotals())
  state.delays.stream_receive_rtt_map.set(stream_id, -1)
  connection.get_stream()?.setStreamId(stream_id)
}

/** A signal that the service sends by itself. */
export function on_webrtc_signal({ state }: Manager, signal: WebRtcSignal): void {
  const connection = state.peer_connection_map.get(signal.stream_id)
  if (!connection) {
    LogReporterApi.report_log(
      `find peer connection failed, signal : ${toJson(signal)}`,
      LogNameCode.L_CODE_NOTIFY_WEBSIGNAL,
      LogLevel.LOG_ERROR,
    )
    return
  }
  const { type, sdp_info } = signal
  if (type === ST_SDP_ANSWER) connection.set_remote_answer(signalOf(type, sdp_info))
  if (type === ST_ICE_CANDIDATE) connection.set_remote_candidate(signalOf(type, sdp_info))
}

const signalOf = (type: WebRtcSignal['type'], info: SdpInfo | undefined) => ({
  type,
  sdp_info: {
    sdp: bytesToText(info?.sdp),
    sdp_mid: bytesToText(info?.sdp_mid),
    sdp_mline_index: info?.sdp_mline_index ?? 0,
  },
})

export const unansweredConnection = (state: ManagerState, stream_id: string) =>
  [...state.unanswered_connections].find((connection) => connection.get_stream_id() === stream_id)

/** Ends a stream that is sent or received, tells the service, and gives it, if there was any. */
export function remove_stream(manager: Manager, stream_id: string): ZvrtcStream | null {
  const { state } = manager
  const connection =
    state.peer_connection_map.get(stream_id) ?? unansweredConnection(state, stream_id)
  if (!connection) return null
  const stream = connection.get_stream()
  LogReporterApi.report_log(
    `remove stream id : ${stream_id}`,
    LogNameCode.L_CODE_NOTIFY_STREAM_CLOSE,
  )
  connection.stop()
  forgetStream(state, stream_id, connection)
  if (stream_id === state.publish_stream_id) {
    state.publish_stream_id = null
    unpublish_stream(manager, { base_info: manager.base_info, stream_id })
  } else if (state.subscribed_stream_list_set.delete(stream_id)) {
    unsubscribe(manager, stream_id)
  }
  return stream
}

export function unsubscribe(manager: Manager, stream_id: string): void {
  const { state, base_info } = manager
  if (isRemoteControl(state)) send_remote_command_end(manager)
  const subscriber_id = String(state.user_info.user_id)
  unsubscribe_stream(manager, { base_info, subscriber_id, stream_id })
}

function forgetStream(state: ManagerState, stream_id: string, connection: ZvrtcConnection) {
  state.peer_connection_map.delete(stream_id)
  state.unanswered_connections.delete(connection)
  state.stream_totals.delete(stream_id)
  state.delays.stream_receive_rtt_map.delete(stream_id)
  state.volumes.stream_id_to_users_map.delete(stream_id)
  state.volumes.stream_id_to_volume_map.delete(stream_id)
  for (const [uid, stream] of state.ready_stream_map) {
    if (stream.getStreamId() === stream_id) state.ready_stream_map.delete(uid)
  }
}
