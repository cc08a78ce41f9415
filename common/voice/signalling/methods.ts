const room = 'zv_stream_gate.rtc_room.RtcRoom'
const stream = 'zv_stream_gate.stream.Stream'
const configuration = 'zv_stream_gate.streamconfig.StreamConfig'
const monitor = 'zv_stream_gate.rtcmonitorcollect.RtcMonitorCollect'
const notice = 'zv_stream_gate.StreamNotify'

/** What a client asks for. */
export const METHODS = {
  join_channel: `${room}.join_channel`,
  leave_channel: `${room}.leave_channel`,
  mute: `${room}.mute`,
  unmute: `${room}.unmute`,
  user_keepalive: `${room}.user_keepalive`,
  query_user_info: `${room}.query_user_info`,
  notify_broadcast: `${room}.notify_broadcast`,
  broadcast: 'zv_stream_gate.rtc_broadcaster_server.RtcBroadcast.broadcast',
  publish_stream: `${stream}.publish_stream`,
  unpublish_stream: `${stream}.unpublish_stream`,
  subscribe_stream: `${stream}.subscribe_stream`,
  unsubscribe_stream: `${stream}.unsubscribe_stream`,
  webrtc_signal: `${stream}.webrtc_signal`,
  version: 'BuiltinService.Version',
  zvrtc_gate_list: 'zv_stream_gate.link_mic_schedule.LinkMicSchedule.zvrtc_gate_list',
  query_config_data: `${configuration}.query_config_data`,
  query_new_media_config: `${configuration}.query_new_media_config`,
  /** The last four are reports, which nobody answers. */
  report_link_log: 'zv_stream_gate.rtclog.RtcLog.report_link_log',
  report_link_key_event: `${monitor}.report_link_key_event`,
  report_link_journal: `${monitor}.report_link_journal`,
  report_sdk_data: `${monitor}.report_sdk_data`,
} as const

/** What the service tells clients unasked. */
export const NOTICES = {
  webrtc_signal: `${notice}.notify_webrtc_signal`,
  user_join_channel: `${notice}.notify_user_join_channel`,
  user_leave_channel: `${notice}.notify_user_leave_channel`,
  publisher_stream_event: `${notice}.notify_publisher_stream_event`,
  subscriber_stream_event: `${notice}.notify_subscriber_stream_event`,
  end: `${notice}.notify_end`,
  broadcast: `${notice}.notify_broadcast`,
  force_mute_voice_event: `${notice}.notify_force_mute_voice_event`,
  force_channel_mute_voice_event: `${notice}.notify_force_channel_mute_voice_event`,
  user_event: `${notice}.notify_user_event`,
  vd_event: `${notice}.notify_vd_event`,
  kick_event: `${notice}.notify_kick_event`,
  peer_sdk: `${notice}.notify_peer_sdk`,
} as const
