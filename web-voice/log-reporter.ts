import type { DeepPartial } from 'pbf'
import { textToBytes } from '#common/voice/signalling/codec'
import {
  type BaseInfo,
  LinkEventType,
  type LinkMicKeyEvent,
  LogLevel,
  LogNameCode,
  PlatformID,
  type ReportErrorCode,
} from '#common/voice/signalling/schema.js'
import { ZvrtcLogger } from './logger'
import type { RpcClient } from './signalling/rpc-client'

export interface LogReporterConfig {
  app_id: number
  biz_type: number
  /** 0 until the room is joined. */
  session_id: number
  room_id: number
  user_id: number
}

let client: RpcClient | undefined
let config: LogReporterConfig | undefined

const optionalBytes = (text: string | undefined) => (text ? textToBytes(text) : undefined)

/**
 * Tells the voice service what happens in this page, for whoever looks into a fault. It speaks
 * through the client of the room that the user is in; without one nothing is told.
 */
export const LogReporterApi = {
  /** Whoever is still in a room keeps the reporter; one who is leaving makes way. */
  init(newClient: RpcClient, newConfig: LogReporterConfig): void {
    if (client && !client.is_read_close) return
    client = newClient
    config = { ...newConfig }
  },

  /** Ends what `init` began with the same client. */
  stop(ending: RpcClient): void {
    if (ending !== client) return
    client = undefined
    config = undefined
  },

  set_session_id(session_id: number): void {
    if (!config) return
    config.session_id = session_id
    ZvrtcLogger.log('log reporter config : ', config)
  },

  report_log(
    text: string,
    log_name_code: LogNameCode = LogNameCode.L_CODE_MIN,
    level: LogLevel = LogLevel.LOG_NORMAL,
  ): void {
    if (!client || !config) return
    const { app_id, biz_type, session_id, room_id, user_id } = config
    client.report_link_log({
      log: {
        appid: app_id,
        biztype: biz_type,
        platform: PlatformID.PLATFROM_WEB,
        session_id,
        rid: room_id,
        uid: user_id,
        log_name_code,
        level,
        time: Date.now(),
        log_info: `[web sdk signal][user_id : ${user_id}, room_id : ${room_id}]${text}`,
      },
    })
  },

  report_link_key_event(
    base_info: DeepPartial<BaseInfo>,
    event_type: LinkMicKeyEvent,
    stream_id?: string,
  ): void {
    client?.report_link_key_event({
      base_info,
      event_type,
      time_stamp: Math.floor(Date.now() / 1000),
      stream_id: optionalBytes(stream_id),
    })
  },

  report_error_code(
    base_info: DeepPartial<BaseInfo> | undefined,
    error_code: ReportErrorCode,
    text: string,
    stream_id?: string,
  ): void {
    if (!client || !config || !base_info || !error_code || !text) return
    const { app_id, biz_type, session_id, room_id, user_id } = config
    const { client_info, tracer_id } = base_info
    const message = {
      app_id,
      session_id,
      room_id,
      user_id,
      timestamp: Math.floor(Date.now() / 1000),
      sdk_verison: client_info?.sdk_version,
      client_type: client_info?.client_type,
      user_ip: client_info?.user_ip,
      stream_id: optionalBytes(stream_id),
      streamserver_id: client_info?.streamserver_id,
      event: LinkEventType.LET_EXCEPTION,
      biz_type,
      user_roomid: client_info?.user_roomid,
      trace_id: tracer_id,
      error_code,
      error_msg: textToBytes(text),
    }
    ZvrtcLogger.log('report_link_iournal_request', message)
    client.report_error_code(message)
  },
}
