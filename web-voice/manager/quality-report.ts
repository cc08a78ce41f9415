import { textToBytes } from '#common/voice/signalling/codec'
import { LinkMicKeyEvent, LogNameCode, SdkReportID } from '#common/voice/signalling/schema.js'
import { ZvrtcConfig } from '../config'
import { LogReporterApi } from '../log-reporter'
import type { ZvrtcConnection } from '../media/connection'
import type { ZvrtcStream } from '../media/stream'
import type { Manager } from './manager'
import type { CandidatePair } from './rules/delays'
import {
  addReport,
  bytesOf,
  newTotals,
  type QualitySample,
  type RtpReport,
} from './rules/statistics'

/** One sample of so many is sent. */
const SENT = 12

/** Measures all streams. Only a sample to which every track has added something counts. */
export async function report_sdk_data(manager: Manager): Promise<void> {
  const { state } = manager
  const sample = newSample(manager)
  const connections = [...state.peer_connection_map]
  const reports = await Promise.all(
    connections.map(([, connection]) => reportsOf(connection.get_peer_connection())),
  )
  if (state.is_closed || !connections.length) return
  let missing = 0
  for (const [index, [stream_id, connection]] of connections.entries()) {
    missing += tracksOf(connection)
    const is_publisher = connection.get_is_publisher_flag()
    const stream = {
      stream_id,
      is_publisher,
      uid: connection.get_info()?.publish_user_id ?? 0,
      totals: state.stream_totals.get(stream_id) ?? newTotals(),
      send_rtt: state.delays.send_rtt,
      receive_rtt: state.delays.stream_receive_rtt_map.get(stream_id) ?? -1,
    }
    for (const report of reports[index] ?? []) {
      if (report.kind && bytesOf(report, is_publisher)) {
        tellFirstFrame(manager, connection, report.kind)
      }
      if (addReport(sample, stream, report)) missing--
    }
  }
  if (missing <= 0) report_sdk_data_impl(manager, sample)
}

function newSample({ state }: Manager): QualitySample {
  const { user_info } = state
  return {
    appid: user_info.app_id,
    sessionid: user_info.session_id,
    rid: user_info.room_id,
    uid: user_info.user_id,
    sid: state.publish_stream_id,
    sver: ZvrtcConfig.SDK_VERSION,
    ip: state.client_ip,
    ss_id: state.stream_server_id,
    s_a_brt: 0,
    s_v_brt: 0,
    s_v_fr: 0,
    s_lost: 0,
    s_delay: 0,
    r_list: [],
  }
}

/** None where the browser can't tell. */
export async function reportsOf(
  source: Pick<RTCPeerConnection, 'getStats'> | null | undefined,
): Promise<(RtpReport & CandidatePair)[]> {
  const reports = await source?.getStats().catch(() => undefined)
  return [...(reports?.values() ?? [])]
}

function tracksOf(connection: ZvrtcConnection): number {
  const tracks = connection.get_media_stream()?.getTracks() ?? []
  return Math.max(new Set(tracks.map(({ kind }) => kind)).size, 1)
}

function tellFirstFrame(
  { state, base_info }: Manager,
  connection: ZvrtcConnection,
  kind: 'audio' | 'video',
) {
  const stream_id = connection.get_stream_id() ?? ''
  const frame = `${kind} of ${stream_id}`
  if (state.first_frames.has(frame)) return
  state.first_frames.add(frame)
  const [event, code, text] = firstFrame(connection.get_is_publisher_flag(), kind, stream_id)
  LogReporterApi.report_link_key_event(base_info, event, stream_id)
  LogReporterApi.report_log(text, code)
}

function firstFrame(isPublisher: boolean, kind: 'audio' | 'video', stream_id: string) {
  const isAudio = kind === 'audio'
  if (isPublisher) {
    const { EVENT_PUB_FIRST_AFRAME, EVENT_PUB_FIRST_VFRAME } = LinkMicKeyEvent
    const frame = isAudio ? 'audio first frame' : 'first video frame'
    const text = `report publish ${frame} event, ${stream_id}`
    const event = isAudio ? EVENT_PUB_FIRST_AFRAME : EVENT_PUB_FIRST_VFRAME
    return [event, LogNameCode.L_CODE_PUBLISH, text] as const
  }
  const { EVENT_SUB_FRIST_AFRAME, EVENT_SUB_FRTST_VFRAME } = LinkMicKeyEvent
  const text = `report subscribe ${stream_id}, first ${kind} frame event`
  const event = isAudio ? EVENT_SUB_FRIST_AFRAME : EVENT_SUB_FRTST_VFRAME
  return [event, LogNameCode.L_CODE_SUBSCRIBE, text] as const
}

function report_sdk_data_impl({ state, websock_client }: Manager, sample: QualitySample) {
  state.completed_samples++
  if (state.completed_samples % SENT) return
  const text = JSON.stringify(sample)
  LogReporterApi.report_log(
    `report sdk audio video quality data: ${text}`,
    LogNameCode.L_CODE_HEART,
  )
  const ts = Math.floor(Date.now() / 1000)
  const message = { report_id: SdkReportID.SPID_USER_STREAM, msg_json: textToBytes(text), ts }
  websock_client?.report_sdk_data({ msg_list: [message] })
}

/** Null for a stream that sends no video. */
export async function get_stats(
  stream: ZvrtcStream | undefined,
): Promise<{ frame_rate: number } | null> {
  const connection = stream?.get_zvrtc_connection()
  const peer = connection?.get_peer_connection() ?? null
  const reports = await reportsOf(connection?.get_sender(peer, 'video'))
  const report = reports.find(({ type }) => type === 'outbound-rtp')
  return report ? { frame_rate: report.framesPerSecond ?? 0 } : null
}
