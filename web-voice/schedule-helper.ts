/*
 * Finds out which servers a user is to connect to. A signed request goes out over HTTP first; if
 * that gives no usable result and a client is set, a newly signed one goes over the socket. Both
 * replies pass through the same check, and the result goes on to a round in which the stream
 * servers are asked for their version until one has it. The request counter and the position in
 * that round live as long as the helper. Failures are logged and reported, and the caller gets
 * undefined.
 */
import { md5 } from 'js-md5'
import type { DeepPartial } from 'pbf'
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import {
  LogLevel,
  LogNameCode,
  ReportErrorCode,
  type Role,
  type ScheduleInfo,
} from '#common/voice/signalling/schema.js'
import { type VoiceEnvironment, ZvrtcConfig } from './config'
import { toJson } from './json'
import { LogReporterApi } from './log-reporter'
import { ZvrtcLogger } from './logger'
import type { RpcClient } from './signalling/rpc-client'
import type { AnswerCallback } from './signalling/rpc-connection'

/** Who asks, and with what. Ids are numbers or decimal texts. */
export interface ScheduleUser {
  /**
   * Chooses the address for the way over HTTP.
   */
  env: VoiceEnvironment
  app_id: number
  user_id: number | string
  room_id: number | string
  biz_type: number
  client_info: {
    sdk_version: string
    os: string
    device: string
    client_type: number
    nick_name: string
    user_roomid: number | string
    role: Role
  }
  tracer_id: string
}

/**
 * `stream_server_id` is at first that of the first entry; `pick_best_server` may replace it with a
 * later one.
 */
export interface ScheduleResult {
  client_ip: string
  stream_server_id: number
  /** In the order in which they are to be tried. */
  schedule_info: DeepPartial<ScheduleInfo>[]
}

/** What both ways of asking have in common. */
interface Reply {
  /**
   * Anything but 0 is a refusal. A missing result passes as success, so the list has to prove the
   * reply.
   */
  result?: number
  schedule_info?: DeepPartial<ScheduleInfo>[]
}

/**
 * How many servers are asked for. The code relies on the length of the list that comes back, not
 * on this number.
 */
const GATE_COUNT = 3
/** A schedule that takes longer is asked over the socket instead. */
const HTTP_TIME_OUT = 5000

/**
 * A text that doesn't start with a number gives NaN, which isn't caught here.
 */
const toInteger = (id: number | string) => Number.parseInt(String(id), 10)

/** Asks which signal agents to connect to, and which stream server carries the sound. */
export class ScheduleHelper {
  #websock_client: RpcClient | undefined
  /**
   * Read from the clock once and then only counted up, so that two requests within the same second
   * still differ in timestamp and token.
   */
  #timestamp = Math.floor(Date.now() / 1000)
  /**
   * Goes on across calls and isn't reset: if the second of three servers was chosen, a later call
   * starts with the third.
   */
  #check_server_index = 0

  constructor(private readonly user: ScheduleUser) {}

  /** Without a client there is only the way over HTTP, and no server is tried out. */
  set_websock_client(client: RpcClient): void {
    ZvrtcLogger.log('set_websock_client')
    this.#websock_client = client
  }

  /** Asks over HTTP and, where that fails, over the socket. */
  async get_schedule_result(): Promise<ScheduleResult | undefined> {
    // Checked before anything is sent, and without a report to the service.
    if (!hasSecret()) return undefined
    const reply = await this.#post()
    const result = this.#parse(reply, reply?.clientip)
    if (result) return this.pick_best_server(result)
    this.#reportError(ReportErrorCode.ET_SDK_SCHEDULE_HTTP_FAIL, 'sdk_schedule_http_fail')
    ZvrtcLogger.log('try bak schedule url')
    return this.get_schedule_result_by_rpc()
  }

  async get_schedule_result_by_rpc(): Promise<ScheduleResult | undefined> {
    const client = this.#websock_client
    if (!client) {
      ZvrtcLogger.log('websock_client is null')
      return undefined
    }
    if (!hasSecret()) return undefined
    const request = this.#makeRequest(textToBytes)
    // The method is handed over without its object, so it must not depend on `this`.
    const { answer, isTimeout } = await answered(client.get_schedule_result, request)
    // `#parse` alone decides whether the answer counts; the timeout flag only raises the level of
    // the log entry.
    const result = this.#parse(answer, bytesToText(answer.clientip))
    LogReporterApi.report_log(
      `try bak schedule rpc, get_schedule_result_request : ${toJson(request)}, get_schedule_result_resp : ${toJson(answer)}`,
      LogNameCode.L_CODE_SCHEDULE,
      isTimeout || !result ? LogLevel.LOG_ERROR : LogLevel.LOG_NORMAL,
    )
    return this.pick_best_server(result)
  }

  /** Settles on the first stream server that answers. They are asked one after the other, once. */
  async pick_best_server(result: ScheduleResult | undefined): Promise<ScheduleResult | undefined> {
    const client = this.#websock_client
    if (!result) ZvrtcLogger.log('get schedule_server_info failed : ', result)
    // With no client to ask through, the first server stands untested.
    if (!result || !client) return result
    while (this.#check_server_index < result.schedule_info.length) {
      const entry = result.schedule_info[this.#check_server_index]
      const stream_server_id = entry?.stream_server_info?.server_id ?? 0
      const isUsable = await this.#hasVersion(client, stream_server_id)
      // The next round does look at another entry, since `#hasVersion` has already moved the
      // index. Without that step this would loop forever.
      if (!isUsable) continue
      // Only the chosen id changes. The list keeps all its entries, also those that were passed
      // over.
      const best = { ...result, stream_server_id }
      ZvrtcLogger.log('get version success, schedule_server_info : ', best)
      return best
    }
    ZvrtcLogger.log('get all versoin failed : ', result)
    return result
  }

  async #hasVersion(client: RpcClient, server_id: number): Promise<boolean> {
    // Raised before the wait, so that a call made in the meantime goes on to the next server and
    // doesn't ask the same one.
    const index = this.#check_server_index++
    // Binding the id leaves a function of message and callback, the shape `answered` expects.
    const ask = client.builtin_version.bind(null, server_id)
    const { answer, isTimeout } = await answered(ask, {})
    LogReporterApi.report_log(
      `get_builtin_version_resp : ${toJson(answer)}, check_server_index : ${index}, is_timeout : ${isTimeout}`,
    )
    // The version alone counts: a timeout is noticed by its being empty.
    if (answer.version && answer.version !== '0') return true
    const code = ReportErrorCode.ET_SDK_AGENT_CONNECTION_ERR
    this.#reportError(code, 'sdk_agent_connection_err', server_id)
    return false
  }

  /**
   * Failures end in undefined and not in an exception: no connection, the time limit, an error
   * status or a body that isn't JSON.
   */
  async #post(): Promise<(Reply & { clientip?: string }) | undefined> {
    const url = ZvrtcConfig.schedule_url[this.user.env]
    // JSON can carry the texts as they are, so they stay unconverted.
    const request = this.#makeRequest((text) => text)
    const asked = `get_schedule_result_req : ${toJson(request)}, get_schedule_result_resp`
    try {
      const response = await fetch(url, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(request),
        signal: AbortSignal.timeout(HTTP_TIME_OUT),
      })
      // `fetch` also fulfils its promise for a status such as 500; throwing sends that case to the
      // same handling as a broken connection.
      if (!response.ok) throw new Error(`The schedule answers ${response.status}`)
      const reply = await response.json()
      const level = reply ? LogLevel.LOG_NORMAL : LogLevel.LOG_ERROR
      const text = `url : ${url}, ${asked} : ${toJson(reply)}`
      LogReporterApi.report_log(text, LogNameCode.L_CODE_SCHEDULE, level)
      // A body of null has to become undefined: the default value in `#parse` applies to undefined
      // only, and taking null apart would throw.
      return reply ?? undefined
    } catch (error) {
      this.#reportError(ReportErrorCode.ET_SDK_SCHEDULE_HTTP_FAIL, 'sdk_schedule_http_fail')
      const text = `${asked} failed, error : ${toJson(String(error))}`
      LogReporterApi.report_log(text, LogNameCode.L_CODE_SCHEDULE, LogLevel.LOG_ERROR)
      return undefined
    }
  }

  /** No result without a stream server in the first place. */
  #parse({ result, schedule_info }: Reply = {}, client_ip = ''): ScheduleResult | undefined {
    const first = schedule_info?.[0]?.stream_server_info
    // An empty list has no first entry and ends here too, without a report of its own.
    if (result || !schedule_info || !first) return undefined
    // An id of 0 or a missing one isn't a server, even if later entries name some.
    if (first.server_id) return { client_ip, stream_server_id: first.server_id, schedule_info }
    this.#reportError(ReportErrorCode.ET_SDK_SCHEDULE_RES_FAIL, 'sdk_schedule_res_fail')
    return undefined
  }

  /** A signed request. HTTP takes texts where the socket takes their bytes. */
  #makeRequest<Text>(toText: (text: string) => Text) {
    const { app_id, user_id, room_id } = this.user
    const timestamp = ++this.#timestamp
    // The order is part of the signature. App 11, user 7, room 5, timestamp 1700000001 and the
    // token "secret" give the MD5 of "11751700000001secret". The ids are signed as they were
    // given, while `uid` and `rid` are sent as integers.
    const signed = [app_id, user_id, room_id, timestamp, ZvrtcConfig.schedule_token]
    return {
      appid: app_id,
      uid: toInteger(user_id),
      rid: toInteger(room_id),
      timestamp,
      token: toText(md5(signed.join(''))),
      count: GATE_COUNT,
      base_info: this.#baseInfo(toText),
    }
  }

  #baseInfo<Text>(toText: (text: string) => Text, streamserver_id = 0) {
    const { app_id, user_id, room_id, biz_type, client_info, tracer_id } = this.user
    // In `client_info` the spread has to come first, so that the converted fields after it win
    // over the originals.
    return {
      user_id: toInteger(user_id),
      room_id: toInteger(room_id),
      app_id,
      biz_type,
      client_info: {
        ...client_info,
        os: toText(client_info.os),
        device: toText(client_info.device),
        sdk_version: toText(client_info.sdk_version),
        user_roomid: toInteger(client_info.user_roomid),
        streamserver_id,
      },
      tracer_id: toText(tracer_id),
    }
  }

  /**
   * The server id stays 0 where the error doesn't concern a particular stream server.
   */
  #reportError(code: ReportErrorCode, text: string, streamserver_id = 0) {
    LogReporterApi.report_error_code(this.#baseInfo(textToBytes, streamserver_id), code, text)
  }
}

/**
 * Turns a call with a callback into a promise. A timeout doesn't reject it but arrives as a flag
 * beside the answer. If the callback is never called, the promise stays open, and so does whoever
 * awaits it.
 */
const answered = <Message, Answer>(
  ask: (message: Message, cb: AnswerCallback<Answer>) => void,
  message: NoInfer<Message>,
) =>
  new Promise<{ answer: Answer; isTimeout: boolean }>((resolve) => {
    ask(message, (answer, isTimeout) => resolve({ answer, isTimeout }))
  })

/** Without one every schedule would refuse. */
function hasSecret() {
  if (ZvrtcConfig.schedule_token) return true
  console.error('The voice schedule needs the setting VOICE_SCHEDULE_SECRET')
  return false
}
