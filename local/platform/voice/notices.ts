import type { PbfWriter } from 'pbf'
import { encode } from '#common/voice/signalling/codec'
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

/** For what clients hear without reading it. */
const writeNothing = (_notice: object) => {}

/** What voice clients are told without having asked. */
const notices = {
  webrtc_signal: writeWebRtcSignal,
  user_join_channel: writeNotifyUserJoinChannel,
  user_leave_channel: writeNotifyUserLeaveChannel,
  publisher_stream_event: writePublisherStreamEvent,
  subscriber_stream_event: writeNothing,
  end: writeNothing,
  broadcast: writeNotifyBroadcast,
  force_mute_voice_event: writeNotifyForceMuteVoiceEvent,
  force_channel_mute_voice_event: writeChannelBaseInfo,
  user_event: writeNotifyUserEvent,
  vd_event: writeBroadcastVdRequest,
  kick_event: writeKickEvent,
  peer_sdk: writeNotifyPeerSdkRequest,
}

export type NoticeName = keyof typeof notices
export const noticeNames = Object.keys(notices) as NoticeName[]
export type Notice<Name extends NoticeName> = Parameters<(typeof notices)[Name]>[0]

export const encodeNotice = <Name extends NoticeName>(name: Name, notice: Notice<Name>) =>
  encode(notices[name] as (notice: Notice<Name>, writer: PbfWriter) => void, notice)
