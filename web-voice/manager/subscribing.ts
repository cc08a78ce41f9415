import { type VoiceError, ZvrtcDefine } from '#common/voice/errors'
import type { StreamLabel } from '#common/voice/signalling/schema.js'
import { ZvrtcLogger } from '../logger'
import { ZvrtcStream } from '../media/stream'
import { giveUp, link, offer, unansweredConnection } from './connections'
import type { Manager } from './manager'
import { subscribe_stream } from './requests'
import type { ManagerState } from './state'

/** A stream that the service announces. */
export interface RemoteStreamInfo {
  stream_id: string
  remote_uid: number
  remote_rid: number
}

const CHOSEN: keyof typeof StreamLabel = 'STREAM_LABEL_CHOSEN_SINGLE'
const { ERR_SUBSCRIBE_STREAM_FAILED } = ZvrtcDefine.ErrorCode

/** Of all streams of an audio channel only these are for its members. */
export const isChosen = (label: string) => label === CHOSEN

/** Tells of the streams that may be heard. Whoever is told subscribes them. */
export function notify_stream_ready(manager: Manager, streams: RemoteStreamInfo[]): void {
  const { state, events } = manager
  for (const { stream_id, remote_uid, remote_rid } of streams) {
    if (state.is_closed) return
    if (!can_subscriber_stream(state, stream_id, remote_uid)) continue
    state.uid_to_stream_id_map.set(remote_uid, stream_id)
    const stream = new ZvrtcStream(
      manager.stream_config_parser,
      state.settings.player_type,
      state.settings.is_player_display,
      { publish_user_id: remote_uid, publish_room_id: remote_rid },
      false,
      state.user_info.biz_type,
    )
    stream.setAudioDeviceDetect(state.audioinput_found, state.audiooutput_found)
    stream.setStreamId(stream_id)
    events.call('stream-added', { stream, remote_uid })
  }
}

function can_subscriber_stream(state: ManagerState, stream_id: string, uid: number): boolean {
  if (state.subscribed_stream_list_set.has(stream_id)) {
    ZvrtcLogger.log('already subscribe stream_id : ', stream_id)
    return false
  }
  const isOwn = stream_id === state.publish_stream_id || uid === state.user_info.user_id
  if (isOwn) ZvrtcLogger.log('cannot subscriber own published stream')
  return !isOwn
}

/** Lets the user hear a stream. How it went is told by the events, or by the failure. */
export async function subscribe(
  manager: Manager,
  stream: ZvrtcStream,
  failure?: (error: VoiceError) => void,
): Promise<void> {
  const { state } = manager
  const stream_id = stream.getStreamId()
  if (!stream_id || state.is_closed) return
  // The service may announce a stream again before it is asked for it.
  if (unansweredConnection(state, stream_id)) return
  await offer(manager, stream, failure, async (connection, ends) => {
    state.subscribed_stream_list_set.add(stream_id)
    const { answer, isError, isTimeout } = await subscribe_stream(manager, {
      base_info: manager.base_info,
      subscriber_id: String(state.user_info.user_id),
      stream_id,
      is_link: false,
      ...ends,
    })
    if (connection.is_closed()) return
    if (!isError) {
      link(manager, connection, stream_id, answer)
      return
    }
    giveUp(manager, connection)
    // Without an answer the service may be sending: then leaving tells it to stop.
    if (!isTimeout) state.subscribed_stream_list_set.delete(stream_id)
    failure?.(ERR_SUBSCRIBE_STREAM_FAILED)
  })
}
