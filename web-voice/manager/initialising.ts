import { type VoiceError, ZvrtcDefine } from '#common/voice/errors'
import {
  LinkMicKeyEvent,
  LogLevel,
  LogNameCode,
  ReportErrorCode,
  Role,
} from '#common/voice/signalling/schema.js'
import { ZvrtcConfig } from '../config'
import { toJson } from '../json'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import { ScheduleHelper, type ScheduleResult } from '../schedule-helper'
import { RpcClient } from '../signalling/rpc-client'
import type { Manager } from './manager'
import { listenToNotices } from './notices'
import { send_user_keepalive } from './periodic'
import { agentsOf } from './rules/agents'
import { browserName } from './rules/browser'
import { set_parameters } from './settings'
import { isAudioChannel, isRemoteControl, type ManagerState } from './state'

type Id = number | string

/** Who is to talk, and where. */
export interface Identity {
  app_id: Id
  biz_type: Id
  tracer_id: Id
  user_id: Id
  channel_id: Id
  user_roomid: Id
}

export interface Outcome {
  success?: (() => void) | undefined
  failure?: ((error: VoiceError) => void) | undefined
}

const { ERR_GET_SCHEDULE_RESULT_FAILED, ERR_INVALID_PARAM, ERR_WEBSOCK_INIT_FAILED } =
  ZvrtcDefine.ErrorCode
const { TRY_CONNECTING } = ZvrtcDefine.SendDelayStatus

/** Connects a user to the voice service. Whoever leaves meanwhile hears nothing more of it. */
export async function init(
  manager: Manager,
  identity: Identity,
  { success, failure }: Outcome,
): Promise<void> {
  const { state } = manager
  if (location.href.toLowerCase().includes('zvdg')) ZvrtcLogger.set_log_switch(true)
  ZvrtcLogger.log('init, env : ', state.env, ', WEB SDK : ', ZvrtcConfig.SDK_VERSION)
  if (!takeIdentity(state, identity)) {
    failure?.(ERR_INVALID_PARAM)
    return
  }
  const schedule = scheduleFor(state)
  let scheduled = await schedule.get_schedule_result()
  if (state.is_closed) return
  const lastAgent = {
    url: ZvrtcConfig.websock_url[state.env],
    server_id: ZvrtcConfig.websock_server_id[state.env],
  }
  Object.assign(state, agentsOf(scheduled?.schedule_info ?? [], lastAgent))
  takeServer(manager, scheduled)
  const hasAgents = state.signal_agent_list.length > 1
  if (hasAgents && isAudioChannel(state)) {
    manager.events.call('send-delay', { status: TRY_CONNECTING, send_rtt: TRY_CONNECTING })
    if (state.is_closed) return
  }
  const client = await connect(manager, failure)
  if (state.is_closed) return
  if (!scheduled) {
    schedule.set_websock_client(client)
    scheduled = await schedule.get_schedule_result_by_rpc()
    if (state.is_closed) return
    takeServer(manager, scheduled)
  }
  if (!scheduled) {
    failure?.(ERR_GET_SCHEDULE_RESULT_FAILED)
    return
  }
  success?.()
  // Whoever has joined by now has opened the way for reports.
  LogReporterApi.report_link_key_event(manager.base_info, LinkMicKeyEvent.EVENT_SCHEDULE)
  LogReporterApi.report_log(`schedule result : ${toJson(scheduled)}`)
  LogReporterApi.report_log(`signal agent list : ${toJson(state.signal_agent_list)}`)
}

/** Tells whether nothing is missing. */
function takeIdentity(state: ManagerState, identity: Identity): boolean {
  const { tracer_id, user_roomid } = identity
  const ids = {
    app_id: Number(identity.app_id),
    biz_type: Number(identity.biz_type),
    user_id: Number(identity.user_id),
    room_id: Number(identity.channel_id),
  }
  if (!tracer_id || !user_roomid || !Object.values(ids).every(Boolean)) return false
  Object.assign(state.user_info, ids, { tracer_id: String(tracer_id) })
  state.settings.user_roomid = Number(user_roomid)
  if (isRemoteControl(state)) {
    state.settings.spec = { audio: true, video: true }
    state.audiooutput_found = true
  }
  set_parameters(state)
  return true
}

function scheduleFor({ env, user_info, settings }: ManagerState) {
  const { app_id, biz_type, client_type, user_id, room_id, tracer_id } = user_info
  const { nick_name, user_roomid } = settings
  const client_info = {
    sdk_version: ZvrtcConfig.SDK_VERSION,
    os: navigator.platform,
    device: browserName(),
    client_type,
    nick_name,
    user_roomid,
    role: Role.R_OWNER,
  }
  return new ScheduleHelper({ env, app_id, user_id, room_id, biz_type, client_info, tracer_id })
}

/** Of the schedule, unless the caller has chosen another one. */
function takeServer({ state, base_info }: Manager, scheduled: ScheduleResult | undefined) {
  if (!scheduled) {
    const { L_CODE_SCHEDULE } = LogNameCode
    LogReporterApi.report_log('parse schedule_result failed', L_CODE_SCHEDULE, LogLevel.LOG_ERROR)
    const { ET_SDK_SCHEDULE_FAIL } = ReportErrorCode
    LogReporterApi.report_error_code(base_info, ET_SDK_SCHEDULE_FAIL, 'sdk_schedule_fail')
    return
  }
  state.stream_server_id = state.settings.stream_server_id || scheduled.stream_server_id
  state.client_ip = scheduled.client_ip
}

/** Opens the sockets, and goes on with the first that is open. */
function connect(manager: Manager, failure: Outcome['failure']): Promise<RpcClient> {
  const { state, events } = manager
  const { biz_type, user_id } = state.user_info
  const client = new RpcClient()
  manager.websock_client = client
  client.set_biz_type(biz_type)
  listenToNotices(manager, client)
  return new Promise((resolve) => {
    client.init(user_id, state.signal_agent_list, {
      open: () => resolve(client),
      failed() {
        if (!state.is_closed) failure?.(ERR_WEBSOCK_INIT_FAILED)
      },
      reopen: () => send_user_keepalive(manager),
      closed: (reason) => events.call('websock-closed', reason),
    })
  })
}
