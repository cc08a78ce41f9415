import { bytesToText } from '#common/voice/signalling/codec'
import {
  type BroadcastVdRequest,
  type ChannelBaseInfo,
  type KickEvent,
  KickType,
  LogNameCode,
  type NotifyForceMuteVoiceEvent,
  type NotifyPeerSdkRequest,
  type NotifyUserEvent,
  type NotifyUserJoinChannel,
  type NotifyUserLeaveChannel,
  type PublisherStreamEvent,
  StreamState,
  UserEventType,
  UserType,
} from '#common/voice/signalling/schema.js'
import { toJson } from '../json'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import type { RpcClient } from '../signalling/rpc-client'
import { on_webrtc_signal, remove_stream } from './connections'
import type { Manager } from './manager'
import { applyVolumes } from './playing'
import { FULL_VOLUME, takeLevels } from './rules/volumes'
import { isAudioChannel, type ManagerState } from './state'
import { isChosen, notify_stream_ready } from './subscribing'

/** Hears all that the service says unasked. */
export function listenToNotices(manager: Manager, client: RpcClient): void {
  const to =
    <Notice>(handle: (manager: Manager, notice: Notice) => void) =>
    (notice: Notice) =>
      handle(manager, notice)
  client.register_on_webrtc_signal_cb(to(on_webrtc_signal))
  client.register_on_user_join_cb(to(on_user_join))
  client.register_on_publish_event_cb(to(on_publish_event))
  client.register_on_user_leave_cb(to(on_user_leave))
  client.register_on_notify_broadcast(({ broadcast_info }) =>
    ZvrtcLogger.log('notify broadcast : ', bytesToText(broadcast_info)),
  )
  client.register_on_force_mute_voice_event_cb(to(on_force_mute_voice_event))
  client.register_on_force_channel_mute_voice_event_cb(to(on_force_channel_mute_voice_event))
  client.register_on_mute_event_cb(to(on_mute_event))
  client.register_on_vd_event_cb(to(on_vd_event))
  client.register_on_kick_event_cb(to(on_kick_event))
  client.register_on_peer_sdk_event_cb(to(on_peer_sdk_event))
}

const report = (name: string, notice: unknown, code: LogNameCode) =>
  LogReporterApi.report_log(`${name} : ${toJson(notice)}`, code)

function on_user_join({ state, events }: Manager, notice: NotifyUserJoinChannel) {
  const { join_user_id: uid, join_base_info } = notice
  if (uid === state.user_info.user_id) return
  if (join_base_info) state.remote_users_baseinfo_map.set(uid, join_base_info)
  if (!isAudioChannel(state)) return
  report('user_join_event', notice, LogNameCode.L_CODE_NOTIFY_USER_EVENT)
  if (join_base_info?.user_type === UserType.UT_MCU) return
  const { uid_to_volume_map } = state.volumes
  if (!uid_to_volume_map.has(uid)) uid_to_volume_map.set(uid, FULL_VOLUME)
  events.call('peer-join', { uid })
}

function on_user_leave(manager: Manager, notice: NotifyUserLeaveChannel) {
  const { state, events } = manager
  const { leave_user_id: uid, base_info } = notice
  report('user_leave_info', notice, LogNameCode.L_CODE_NOTIFY_USER_EVENT)
  const isMixer = isAudioChannel(state) && base_info?.user_type === UserType.UT_MCU
  if (isMixer || uid === state.user_info.user_id) return
  state.remote_users_baseinfo_map.delete(uid)
  const stream_id = state.uid_to_stream_id_map.get(uid)
  state.uid_to_stream_id_map.delete(uid)
  // An audio channel's streams end with a notice of their own.
  if (isAudioChannel(state)) events.call('peer-leave', { uid, stream: null })
  else if (stream_id) events.call('peer-leave', { uid, stream: remove_stream(manager, stream_id) })
}

function on_publish_event(manager: Manager, notice: PublisherStreamEvent) {
  const { state, events } = manager
  const { stream_id, publisher_uid: remote_uid, publisher_room_id: remote_rid } = notice
  if (isAudioChannel(state) && !state.audiooutput_found) return
  report('publish_stream_event', notice, LogNameCode.L_CODE_NOTIFY_STREAM_EVENT)
  if (isAudioChannel(state)) {
    const label = bytesToText(notice.label)
    const text = `publish stream event, streamid : ${stream_id} label : ${label}`
    LogReporterApi.report_log(text, LogNameCode.L_CODE_JOIN)
    if (!isChosen(label)) return
  } else if (notice.is_mixed) {
    on_mix_stream_event(manager, notice)
    return
  }
  if (notice.state === StreamState.SS_READY) {
    notify_stream_ready(manager, [{ stream_id, remote_uid, remote_rid }])
  }
  if (notice.state !== StreamState.SS_FAILED) return
  if (!state.user_info.session_id) state.ended_before_join.add(stream_id)
  const isOwn = stream_id === state.publish_stream_id
  const stream = remove_stream(manager, stream_id)
  if (!stream) return
  const uid = Number(stream.getUserId())
  events.call(isOwn ? 'publish-failed' : 'stream-removed', { stream, stream_id, uid })
}

/** One for viewers outside; other visits have theirs. */
function on_mix_stream_event({ state, events }: Manager, notice: PublisherStreamEvent) {
  const { base_info, stream_id } = notice
  if (!base_info) return
  const tracer = bytesToText(base_info.tracer_id)
  const visit = bytesToText(base_info.user_session_id)
  if (tracer && tracer !== state.user_info.tracer_id) return
  if (visit && visit !== state.user_session_id) return
  if (notice.state === StreamState.SS_READY) events.call('cdn-stream-ready', { stream_id })
  if (notice.state === StreamState.SS_FAILED) events.call('cdn-stream-failed', { stream_id })
}

function on_force_mute_voice_event({ state, events }: Manager, notice: NotifyForceMuteVoiceEvent) {
  report('force_mute_info', notice, LogNameCode.L_CODE_FORCE_MUTE_VOICE_EVENT)
  if (notice.base_info?.user_id === state.user_info.user_id) events.call('force-mute')
}

function on_force_channel_mute_voice_event({ state, events }: Manager, notice: ChannelBaseInfo) {
  report('force_channel_mute_info', notice, LogNameCode.L_CODE_FORCE_CHANNEL_MUTE_VOICE_EVENT)
  if (isOwnVisit(state, notice)) events.call('force-channel-mute')
}

function on_mute_event({ state, events }: Manager, notice: NotifyUserEvent) {
  report('user_event_info', notice, LogNameCode.L_CODE_MUTE_CHANNEL)
  const { event_user_id: uid, type } = notice
  if (!isOwnPlace(state, notice) || uid === state.user_info.user_id) return
  if (type === UserEventType.UserMuteAudio) events.call('remote-user-mute', { uid })
  if (type === UserEventType.UserUnmuteAudio) events.call('remote-user-unmute', { uid })
}

const KICKS = {
  [KickType.KT_INVALID]: undefined,
  [KickType.KT_FORCE_USER]: 'force-leave-channel',
  [KickType.KT_FORCE_CHANNEL]: 'force-channel-leave-channel',
  [KickType.KT_DEVICE_CHANGE]: 'device-change',
  [KickType.KT_CHANNEL_SWITCH]: 'channel-switch',
  [KickType.KT_REPEATED_JOIN]: 'repeated-join',
} as const

/** Whoever is told decides whether to leave. */
function on_kick_event({ state, events }: Manager, notice: KickEvent) {
  report('kick_event_info', notice, LogNameCode.L_CODE_USER_COVER_EVENT)
  const event = KICKS[notice.kt]
  if (event && isOwnPlace(state, notice.base_info)) events.call(event)
}

function on_peer_sdk_event({ state, events }: Manager, notice: NotifyPeerSdkRequest) {
  if (!isAudioChannel(state)) return
  report('peer_sdk_event_info', notice, LogNameCode.L_CODE_MUTE)
  const { type, ext_msg, target } = notice
  if (isOwnPlace(state, target)) events.call('peer-event', { type, ext_msg })
}

/** Comes several times a second. */
function on_vd_event(manager: Manager, { channel_base_info, streams_vd }: BroadcastVdRequest) {
  const { state } = manager
  const { settings, volumes, speakers, delays } = state
  if (!channel_base_info || !isOwnVisit(state, channel_base_info)) return
  speakers.recv_speaker_users = true
  speakers.remote_speaker_users_list = takeLevels(volumes, streams_vd, {
    own: state.user_info.user_id,
    atLeast: settings.volume_threshold * (1 + settings.volume_instant_threshold),
    delays: delays.stream_receive_rtt_map,
  })
  applyVolumes(manager)
}

const isOwnVisit = ({ user_info }: ManagerState, { biz_type, tracer_id }: ChannelBaseInfo) =>
  biz_type === user_info.biz_type && bytesToText(tracer_id) === user_info.tracer_id

const isOwnPlace = (
  { user_info }: ManagerState,
  place: { user_id: number; room_id: number } | undefined,
) => place?.user_id === user_info.user_id && place.room_id === user_info.room_id
