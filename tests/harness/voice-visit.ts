import { textToBytes } from '#common/voice/signalling/codec'
import { type BaseInfo, type JoinChannelResponse, Role } from '#common/voice/signalling/schema.js'
import { setVoiceServers, ZvrtcConfig } from '../../web-voice/config'
import { ScheduleHelper } from '../../web-voice/schedule-helper'
import { RpcClient } from '../../web-voice/signalling/rpc-client'

const BIZ_TYPE = 11

/**
 * One person at the voice service, without any sound. Each time that a page loads this module it has
 * another one.
 */
const client = new RpcClient()
let schedule: ScheduleHelper
let me: Partial<BaseInfo> = {}

/** What has happened to the connection, and who has come. */
export const news: string[] = []

export function getSchedule(
  servers: Parameters<typeof setVoiceServers>[0],
  user_id: number,
  room_id: number,
) {
  setVoiceServers(servers)
  me = { user_id, room_id, biz_type: BIZ_TYPE, user_session_id: textToBytes(`${Date.now()}`) }
  schedule = new ScheduleHelper({
    env: 'live',
    app_id: BIZ_TYPE,
    user_id,
    room_id,
    biz_type: BIZ_TYPE,
    client_info: {
      sdk_version: ZvrtcConfig.SDK_VERSION,
      os: '',
      device: '',
      client_type: 4,
      nick_name: '',
      user_roomid: 0,
      role: Role.R_OWNER,
    },
    tracer_id: '',
  })
  return schedule.get_schedule_result()
}

/** Over the socket, once there is one. */
export function getScheduleAgain() {
  schedule.set_websock_client(client)
  return schedule.get_schedule_result_by_rpc()
}

/** Resolves with the first open socket. */
export const connect = (agents: string[]) =>
  new Promise<void>((open, failed) => {
    const tell = (event: string) => () => void news.push(event)
    client.set_biz_type(BIZ_TYPE)
    client.register_on_user_join_cb(({ join_user_id }) => news.push(`+${join_user_id}`))
    client.init(me.user_id ?? 0, [...agents, ZvrtcConfig.websock_url.live], {
      open,
      failed,
      reopen: () => client.user_keepalive({ base_info: me }),
      closed: tell('closed'),
    })
  })

/** The places of the agents in use. */
export const agents = () => client.get_signalagent_ids().join()

export const join = (room_id = me.room_id) =>
  new Promise<JoinChannelResponse>((resolve) => {
    me = { ...me, room_id: room_id ?? 0 }
    client.join_channel({ base_info: me, biz_type: BIZ_TYPE, mute_audio: true }, (answer) => {
      me = { ...me, session_id: answer.id }
      resolve(answer)
    })
  })

/** The server's version, or how many milliseconds nobody has answered. */
export const askVersion = (server: number) =>
  new Promise<string | number>((resolve) => {
    const since = performance.now()
    client.builtin_version(server, {}, ({ version }, isTimeout) =>
      resolve(isTimeout ? performance.now() - since : version),
    )
  })
