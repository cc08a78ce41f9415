import { ZvrtcDefine } from '#common/voice/errors'
import { textToBytes } from '#common/voice/signalling/codec'
import { LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import type { Manager } from './manager'

const { L_CODE_HEART } = LogNameCode
const {
  BROADCAST_REMOTE_CONTROL_START,
  BROADCAST_REMOTE_CONTROL_OPTION,
  BROADCAST_REMOTE_CONTROL_END,
} = ZvrtcDefine.Broadcast_Type

/** Commands travel together, as often as `remote_control_command_interval` says. */
export function send_remote_command(manager: Manager, msg_context: string): void {
  const { state, timers } = manager
  if (state.is_closed) return
  if (!msg_context) {
    ZvrtcLogger.log('send_remote_command, msg is null')
    return
  }
  if (state.broad_cast_sequence_id === 1) {
    timers.every('broadcast', state.settings.remote_control_command_interval, () =>
      broad_cast_internal(manager),
    )
    LogReporterApi.report_log('start broadcast timer success', L_CODE_HEART)
  }
  state.broad_cast_list.push({ msg_id: state.broad_cast_sequence_id++, msg_context })
}

function broad_cast_internal(manager: Manager) {
  const mess_list = manager.state.broad_cast_list.splice(0)
  if (!mess_list.length) return
  const commands = textToBytes(JSON.stringify({ mess_list }))
  send_broad_cast_msg(manager, BROADCAST_REMOTE_CONTROL_OPTION, commands)
}

export function send_remote_command_start(manager: Manager): void {
  tell(manager, 'start', BROADCAST_REMOTE_CONTROL_START)
}

export function send_remote_command_end(manager: Manager): void {
  tell(manager, 'end', BROADCAST_REMOTE_CONTROL_END)
}

function tell(manager: Manager, event: 'start' | 'end', type: number) {
  LogReporterApi.report_log(`send remote command ${event}`, L_CODE_HEART)
  send_broad_cast_msg(manager, type)
}

/** To everybody else in the channel. */
function send_broad_cast_msg(
  manager: Manager,
  broadcast_type: number,
  broadcast_info?: Uint8Array,
) {
  const { state, base_info } = manager
  const dst_users = [...state.remote_users_baseinfo_map.values()]
  const message = {
    base_info,
    broadcast_type,
    dst_users,
    ...(broadcast_info && { broadcast_info }),
  }
  manager.websock_client?.broad_cast(message)
}
