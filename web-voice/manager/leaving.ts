import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import { unsubscribe } from './connections'
import type { Manager } from './manager'
import { leave_channel, unpublish_stream } from './requests'
import { MUTED } from './rules/speaker-status'
import { isAudioChannel, type ManagerState, newState } from './state'

/** Milliseconds from the answer to a leave until the sockets close. */
const LAST_WORDS = 500

/**
 * Ends the visit, however far it has come. The manager isn't used again. Completes once the service
 * knows, which takes some seconds where it doesn't answer.
 */
export async function leave(manager: Manager, error_msg = ''): Promise<void> {
  const { state, events } = manager
  if (state.is_closed) return
  ZvrtcLogger.log('leave, error_msg : ', error_msg)
  state.is_closed = true
  if (isAudioChannel(state)) events.call('speaker-status', MUTED)
  await stop(manager, error_msg)
}

/** Nothing is heard from now on, sent or captured. Then the service is told, in this order. */
async function stop(manager: Manager, error_msg: string) {
  const { state, events, timers, websock_client } = manager
  websock_client?.set_read_close()
  events.clear()
  timers.end()
  manager.vad_state?.stop()
  manager.vad_state = null
  for (const stream of state.own_streams) stream.stop()
  for (const connection of state.peer_connection_map.values()) connection.stop()
  for (const connection of state.unanswered_connections) connection.stop()
  const subscribed = [...state.subscribed_stream_list_set]
  const published = state.publish_stream_id
  forgetVisit(state)
  for (const stream_id of subscribed) unsubscribe(manager, stream_id)
  const { base_info } = manager
  if (published) unpublish_stream(manager, { base_info, stream_id: published })
  const publish_streams = published ? [published] : []
  const message = { base_info, publish_streams, subscribe_streams: subscribed, error_msg }
  if (!websock_client) return
  await leave_channel(manager, message)
  setTimeout(() => close_websock_client(manager), LAST_WORDS)
}

/** All but who it is that leaves, over which agents, and whom he leaves. */
function forgetVisit(state: ManagerState) {
  const { settings, user_info, user_session_id, client_ip, stream_server_id } = state
  const self = { settings, user_info, user_session_id, client_ip, stream_server_id }
  const { signal_agent_server_list, remote_users_baseinfo_map } = state
  const kept = { ...self, signal_agent_server_list, remote_users_baseinfo_map, is_closed: true }
  Object.assign(state, newState(state.env), kept)
}

function close_websock_client(manager: Manager) {
  const { websock_client } = manager
  if (!websock_client) return
  LogReporterApi.stop(websock_client)
  websock_client.close()
  manager.websock_client = null
}
