import { LogNameCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from '../log-reporter'
import type { Manager } from './manager'
import { report_sdk_data, reportsOf } from './quality-report'
import { meanDelay, oneWayDelay, sendDelay } from './rules/delays'
import { currentSpeakers } from './rules/speaker-list'
import { isAudioChannel, isRemoteControl } from './state'

/** What a client does again and again while it is in a channel. Periods are milliseconds. */
export function startPeriodicJobs(manager: Manager): void {
  const { state, events, timers } = manager
  const { delays, speakers, settings } = state
  const start = (text: string, period: number, job: () => void) => {
    timers.every(text, period, job)
    LogReporterApi.report_log(text, LogNameCode.L_CODE_HEART)
  }
  start('user keepalive timer start success', 15_000, () => send_user_keepalive(manager))
  start('start report sdk data timer success', 5000, () => report_sdk_data(manager))
  start('start get media rtt timer success', 2000, () => get_media_rtt_report(manager))
  if (isAudioChannel(state)) {
    const period = settings.audio_volume_interval
    start(`start audio volume timer success, audio_volume_interval : ${period}`, period, () =>
      events.call('speaker-users', { remote_speaker_users_list: currentSpeakers(speakers) }),
    )
    start('start on send rtt timer success', 2000, () =>
      events.call('send-delay', sendDelay(delays, state.audioinput_found)),
    )
  }
  if (isRemoteControl(state)) {
    start('start on receive rtt timer success', 2000, () => {
      if (!delays.stream_receive_rtt_map.size) return
      const receive_rtt = meanDelay(delays.stream_receive_rtt_map) ?? -1
      events.call('receive-delay', { receive_rtt })
    })
  }
}

export function send_user_keepalive({ state, base_info, websock_client }: Manager): void {
  const { room_id, user_id } = state.user_info
  const timestamp = Math.floor(Date.now() / 1000)
  websock_client?.user_keepalive({ room_id, user_id, timestamp, base_info })
}

function get_media_rtt_report({ state }: Manager) {
  const { peer_connection_map, delays } = state
  for (const [stream_id, connection] of peer_connection_map) {
    reportsOf(connection.get_peer_connection()).then((reports) => {
      const delay = reports.map(oneWayDelay).findLast((delay) => delay !== undefined)
      if (!delay || !peer_connection_map.has(stream_id)) return
      if (connection.get_is_publisher_flag()) delays.send_rtt = delay
      else delays.stream_receive_rtt_map.set(stream_id, delay)
    })
  }
}
