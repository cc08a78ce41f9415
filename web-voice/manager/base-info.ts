import { textToBytes } from '#common/voice/signalling/codec'
import { type BaseInfo, Role } from '#common/voice/signalling/schema.js'
import { ZvrtcConfig } from '../config'
import { agentsInUse } from './rules/agents'
import { browserName } from './rules/browser'
import { isAudioChannel, type ManagerState } from './state'

/** Who asks, and from where: nearly every request begins with it. */
export function generate_base_info(state: ManagerState, agentIndexes: number[]): BaseInfo {
  const { user_info, settings } = state
  return {
    user_id: user_info.user_id,
    room_id: user_info.room_id,
    app_id: user_info.app_id,
    biz_type: user_info.biz_type,
    session_id: user_info.session_id,
    client_info: {
      streamserver_id: state.stream_server_id,
      sdk_version: textToBytes(ZvrtcConfig.SDK_VERSION),
      user_ip: textToBytes(state.client_ip),
      os: textToBytes(navigator.platform),
      device: textToBytes(browserName()),
      client_type: user_info.client_type,
      nick_name: settings.nick_name,
      user_roomid: settings.user_roomid,
      role: Role.R_OWNER,
      signalagent_ids: agentsInUse(state.signal_agent_server_list, agentIndexes),
    },
    tracer_id: textToBytes(user_info.tracer_id),
    user_session_id: textToBytes(state.user_session_id),
    did: deviceId(state),
    user_type: 0,
  }
}

/** Only an audio channel is told it. */
export function deviceId(state: ManagerState): Uint8Array | undefined {
  const { did } = state.settings
  return isAudioChannel(state) && did ? textToBytes(did) : undefined
}
