import {
  writeBroadcastVdRequest,
  writeChannelBaseInfo,
  writeKickEvent,
  writeNotifyBroadcast,
  writeNotifyForceMuteVoiceEvent,
  writeNotifyPeerSdkRequest,
  writeNotifyUserEvent,
  writeNotifyUserJoinChannel,
  writeNotifyUserLeaveChannel,
  writePublisherStreamEvent,
  writeWebRtcSignal,
} from '#common/voice/signalling/schema.js'

/** What voice clients are told without having asked. */
export const notices = {
  notify_webrtc_signal: writeWebRtcSignal,
  notify_user_join_channel: writeNotifyUserJoinChannel,
  notify_user_leave_channel: writeNotifyUserLeaveChannel,
  notify_publisher_stream_event: writePublisherStreamEvent,
  notify_broadcast: writeNotifyBroadcast,
  notify_force_mute_voice_event: writeNotifyForceMuteVoiceEvent,
  notify_force_channel_mute_voice_event: writeChannelBaseInfo,
  notify_user_event: writeNotifyUserEvent,
  notify_vd_event: writeBroadcastVdRequest,
  notify_kick_event: writeKickEvent,
  notify_peer_sdk: writeNotifyPeerSdkRequest,
}

export type NoticeName = keyof typeof notices
export type Notice<Name extends NoticeName> = Parameters<(typeof notices)[Name]>[0]
