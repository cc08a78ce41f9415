import { ZvrtcDefine } from '#common/voice/errors'
import { bytesToText, encode } from '#common/voice/signalling/codec'
import {
  type JoinChannelResponse,
  LinkMicKeyEvent,
  LogLevel,
  LogNameCode,
  writeAttachInfo,
} from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import type { RpcClient } from '../signalling/rpc-client'
import { StreamConfig } from '../stream-config'
import { deviceId } from './base-info'
import { query_new_media_config } from './capturing'
import { detect_devices } from './devices'
import type { Outcome } from './initialising'
import type { Manager } from './manager'
import { startPeriodicJobs } from './periodic'
import { create_stream } from './publishing'
import { join_channel, leave_channel } from './requests'
import { get_broswer_info, isTooOld } from './rules/browser'
import { set_parameters } from './settings'
import { isAudioChannel, isRemoteControl } from './state'
import { isChosen, notify_stream_ready } from './subscribing'

const {
  ERR_DEVICE_NOT_FOUND,
  ERR_INVALID_PARAM,
  ERR_JOIN_CHANNEL_FAILED,
  ERR_JOIN_CHANNLE_SERVER_FAILED,
} = ZvrtcDefine.ErrorCode
const { L_CODE_JOIN } = LogNameCode

/** Results of a join: the second is for those who control a remote screen. */
const REFUSED = 10021
const STILL_THERE = 10003
const REPEATS = 3
/** Milliseconds before the next attempt. */
const PAUSE = 50

/** Enters a channel. Whoever leaves meanwhile hears nothing more of it. */
export async function join(
  manager: Manager,
  channel_id: number | string,
  user_id: number | string,
  outcome: Outcome,
): Promise<void> {
  const { state, websock_client: client } = manager
  const ids = { room_id: Number(channel_id), user_id: Number(user_id) }
  if (state.is_closed) return
  if (!ids.room_id || !ids.user_id || !client) {
    outcome.failure?.(client ? ERR_INVALID_PARAM : ERR_JOIN_CHANNEL_FAILED)
    return
  }
  Object.assign(state.user_info, ids)
  state.user_session_id = `${ids.user_id}_${Date.now()}`
  set_parameters(state)
  const { app_id, biz_type, session_id } = state.user_info
  LogReporterApi.init(client, { app_id, biz_type, session_id, ...ids })
  if (isRemoteControl(state)) {
    if (detect_broswer_version_is_too_low(manager)) return
  } else {
    const hasDevices = await findDevices(manager)
    if (state.is_closed) return
    if (!hasDevices && !isAudioChannel(state)) {
      outcome.failure?.(ERR_DEVICE_NOT_FOUND)
      return
    }
  }
  client.init_attach_info(encode(writeAttachInfo, { ...ids, did: deviceId(state) }))
  askForConfiguration(manager, client)
  await enter(manager, outcome)
}

function detect_broswer_version_is_too_low({ events }: Manager): boolean {
  const browser = get_broswer_info()
  if (!isTooOld(browser)) return false
  const { broswer, version } = browser
  const text = `broswer version is too low, broswer info : ${broswer} ${version}`
  LogReporterApi.report_log(text, L_CODE_JOIN)
  events.call('browser-version-is-too-low')
  return true
}

/** Tells of them, and whether the user may go on. */
async function findDevices({ state, events }: Manager): Promise<boolean> {
  await detect_devices(state)
  const { audioinput_found, audiooutput_found, settings } = state
  events.call('audio-device-detect', { audioinput_found, audiooutput_found })
  const found = `audioinput_found : ${audioinput_found}, audiooutput_found : ${audiooutput_found}`
  LogReporterApi.report_log(`device detect result, ${found}`, L_CODE_JOIN)
  if (settings.is_detect_devices && !(audioinput_found && audiooutput_found)) {
    LogReporterApi.report_log('device not found', L_CODE_JOIN, LogLevel.LOG_ERROR)
    return false
  }
  LogReporterApi.report_log('found device success', L_CODE_JOIN)
  return true
}

/** The answers count as soon as they come: the user enters without them. */
function askForConfiguration(manager: Manager, client: RpcClient) {
  const { state } = manager
  const config = new StreamConfig(client, manager.base_info, state.is_audio_input_output_diff)
  manager.stream_config_parser = config
  config.query_stream_config(() => {
    const audio = config.get_audio_config_info()
    const { settings } = state
    settings.volume_instant_threshold =
      audio.web_audio_volume_detect_instant || settings.volume_instant_threshold
    settings.volume_slow_threshold =
      audio.web_audio_volume_detect_slow || settings.volume_slow_threshold
    settings.volume_threshold = audio.volume_threshold || settings.volume_threshold
  })
  if (isAudioChannel(state)) query_new_media_config(manager)
}

async function enter(manager: Manager, outcome: Outcome): Promise<void> {
  const { state } = manager
  const { client_type, biz_type } = state.user_info
  const { answer, isError } = await join_channel(manager, {
    base_info: manager.base_info,
    client_type,
    biz_type,
    stream_connection_info: {},
    cdn_url: state.settings.cdn_url,
    mute_audio: isAudioChannel(state),
  })
  if (state.is_closed) return
  if (!isError) entered(manager, answer, outcome)
  else if (answer.result === REFUSED) {
    outcome.failure?.({ ...ERR_JOIN_CHANNLE_SERVER_FAILED, err_msg: answer.srv_resp })
  } else if (answer.result === STILL_THERE && isRemoteControl(state)) {
    await repeated_join_channel(manager, outcome)
  } else outcome.failure?.(ERR_JOIN_CHANNEL_FAILED)
}

/** Leaves and enters again, over the same connection. */
async function repeated_join_channel(manager: Manager, outcome: Outcome): Promise<void> {
  const { state, base_info, timers } = manager
  const report = (text: string) => LogReporterApi.report_log(text, L_CODE_JOIN)
  report('join_channel_resp result is 100003, repeated join channel')
  if (state.repeated_join_channel_times >= REPEATS) {
    report('repeated join channel times grather 2, join channel fail')
    outcome.failure?.(ERR_JOIN_CHANNEL_FAILED)
    return
  }
  leave_channel(manager, {
    base_info,
    publish_streams: [],
    subscribe_streams: [],
    error_msg: 'join channel resp 100003, leave channel',
  })
  timers.once('join again', PAUSE, () => {
    state.repeated_join_channel_times++
    enter(manager, outcome)
  })
}

function entered(manager: Manager, answer: JoinChannelResponse, { success }: Outcome) {
  const { state } = manager
  state.user_info.session_id = answer.id
  LogReporterApi.set_session_id(answer.id)
  success?.()
  if (state.is_closed) return
  LogReporterApi.report_link_key_event(manager.base_info, LinkMicKeyEvent.EVENT_JOIN)
  for (const user of answer.user_infos) state.remote_users_baseinfo_map.set(user.user_id, user)
  startPeriodicJobs(manager)
  if (isAudioChannel(state)) {
    if (!state.audioinput_found) create_stream(manager, { video: false, audio: true })
    if (!state.audiooutput_found) return
  }
  notify_stream_ready(manager, streamsIn(manager, answer))
}

/** Those that are meant for the user. */
function streamsIn({ state }: Manager, { stream_infos }: JoinChannelResponse) {
  const streams = stream_infos.map(({ stream_id, label, ...info }) => ({
    ...info,
    stream_id: bytesToText(stream_id),
    label: bytesToText(label),
  }))
  if (isAudioChannel(state)) {
    for (const { stream_id, label } of streams) {
      const text = `on join channel, streamid : ${stream_id} label : ${label}`
      LogReporterApi.report_log(text, L_CODE_JOIN)
    }
  }
  return streams
    .filter(({ label, is_mixed }) => (isAudioChannel(state) ? isChosen(label) : !is_mixed))
    .filter(({ stream_id }) => !state.ended_before_join.has(stream_id))
    .map(({ user_id, stream_id, room_id }) => ({
      remote_uid: user_id,
      stream_id,
      remote_rid: room_id,
    }))
}
