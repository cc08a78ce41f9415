import type { WebSocket } from 'ws'
import { SubChannelType } from '#common/channel-kinds'
import { bytesToText } from '#common/voice/signalling/codec'
import { METHODS } from '#common/voice/signalling/methods'
import {
  type BaseInfo,
  KickType,
  readBroadcastRequest,
  readJoinChannelRequest,
  readLeaveChannelRequest,
  readMuteRequest,
  readUnmuteRequest,
  readUserKeepaliveMsg,
  UserEventType,
  writeJoinChannelResponse,
  writeLeaveChannelResponse,
  writeMuteResponse,
  writeUnmuteResponse,
} from '#common/voice/signalling/schema.js'
import { BAD_REQUEST, NOT_ALLOWED, Refusal } from '../envelope'
import type { Platform } from '../hosts'
import { findSubChannel, mustView } from '../rights'
import { peopleLimitOf } from '../sub-channel-settings'
import { introduce, type Stay } from './rooms'
import type { VoiceStreams } from './streams'

/** One for voice channels, one for everything else. */
const ROOMS = [2050000, 434000]
const BROADCASTS = [464000]

const { KT_CHANNEL_SWITCH, KT_DEVICE_CHANGE, KT_REPEATED_JOIN } = KickType

/** Who may come into a voice room, and what those inside hear of each other. */
export function answerRoomMethods(platform: Platform, streams: VoiceStreams): void {
  const { signalAgents: agents, state, voiceRooms } = platform
  const othersOf = ({ info }: Stay) =>
    voiceRooms.staysIn(info.room_id).filter((other) => other.info.user_id !== info.user_id)

  voiceRooms.listen({
    hasCome(stay) {
      const { user_id: join_user_id } = stay.info
      for (const other of othersOf(stay)) {
        const notice = { join_user_id, join_base_info: introduce(stay) }
        agents.tell(other, 'user_join_channel', notice)
      }
    },
    hasGone(stay) {
      const { user_id: leave_user_id } = stay.info
      for (const other of othersOf(stay)) {
        const notice = { leave_user_id, base_info: introduce(stay) }
        agents.tell(other, 'user_leave_channel', notice)
      }
    },
    hasSwitched(stay) {
      const type = stay.isMuted ? UserEventType.UserMuteAudio : UserEventType.UserUnmuteAudio
      for (const other of othersOf(stay)) {
        const { user_id, room_id } = other.info
        const notice = { user_id, room_id, event_user_id: stay.info.user_id, type }
        agents.tell(other, 'user_event', notice)
      }
    },
  })

  function mustEnter({ user_id: uid, room_id }: BaseInfo) {
    const room = findSubChannel(state, room_id)
    if (!state.accounts[uid]) throw new Refusal(BAD_REQUEST, '用户不存在')
    if (room.type !== SubChannelType.voice) throw new Refusal(BAD_REQUEST, '该子频道不是语音子频道')
    mustView(state, uid, room)
    const others = voiceRooms.peopleIn(room).filter((each) => each !== uid)
    if (others.length >= peopleLimitOf(room)) {
      throw new Refusal(NOT_ALLOWED, '该语音子频道人数已满')
    }
    return others
  }

  /** His earlier client hears why it is no longer in a room, unless it is the one that joins. */
  function kickEarlier(info: BaseInfo, line: WebSocket): void {
    const earlier = voiceRooms.stayOf(info.user_id)
    if (!earlier || agents.linesOf(earlier).includes(line)) return
    const { user_id, room_id } = earlier.info
    const kt = whyKicked(earlier.info, info)
    agents.tell(earlier, 'kick_event', { base_info: { user_id, room_id }, kt })
  }

  agents.answer(METHODS.join_channel, {
    servers: ROOMS,
    read: readJoinChannelRequest,
    write: writeJoinChannelResponse,
    answer({ base_info: info, mute_audio: isMuted }, line) {
      if (!info) throw new Refusal(BAD_REQUEST, '参数错误')
      const others = mustEnter(info)
      kickEarlier(info, line)
      const { id } = voiceRooms.enter(info, isMuted)
      platform.saveSoon()
      return {
        id,
        stream_infos: streams.describe(info.room_id),
        user_infos: others.map((user_id) => ({ user_id })),
      }
    },
  })

  agents.answer(METHODS.leave_channel, {
    servers: ROOMS,
    read: readLeaveChannelRequest,
    write: writeLeaveChannelResponse,
    answer({ base_info }) {
      const stay = voiceRooms.find(base_info)
      if (stay) voiceRooms.leave(stay)
      return {}
    },
  })

  agents.answer(METHODS.user_keepalive, {
    servers: ROOMS,
    read: readUserKeepaliveMsg,
    write() {},
    answer({ base_info }) {
      const stay = voiceRooms.find(base_info)
      if (stay) voiceRooms.keepAlive(stay)
      // Whoever was away for too long would take the end of his visit for silence.
      return !stay && base_info?.session_id ? 'cut' : undefined
    },
  })

  function setMuted(info: BaseInfo | undefined, isMuted: boolean) {
    const stay = voiceRooms.find(info)
    if (!stay) throw new Refusal(BAD_REQUEST, '你不在语音子频道中')
    return { result: voiceRooms.switchMicrophone(stay, isMuted) }
  }
  agents.answer(METHODS.mute, {
    servers: ROOMS,
    read: readMuteRequest,
    write: writeMuteResponse,
    answer: ({ base_info }) => setMuted(base_info, true),
  })
  agents.answer(METHODS.unmute, {
    servers: ROOMS,
    read: readUnmuteRequest,
    write: writeUnmuteResponse,
    answer: ({ base_info }) => setMuted(base_info, false),
  })

  agents.answer(METHODS.broadcast, {
    servers: BROADCASTS,
    read: readBroadcastRequest,
    write() {},
    answer({ base_info, broadcast_info, dst_users }) {
      const stay = voiceRooms.find(base_info)
      const uids = dst_users.map(({ user_id }) => user_id)
      for (const other of stay ? othersOf(stay) : []) {
        if (!uids.includes(other.info.user_id)) continue
        agents.tell(other, 'broadcast', { broadcast_info })
      }
    },
  })
}

function whyKicked(earlier: BaseInfo, newer: BaseInfo): KickType {
  if (deviceOf(earlier) !== deviceOf(newer)) return KT_DEVICE_CHANGE
  return earlier.room_id === newer.room_id ? KT_REPEATED_JOIN : KT_CHANNEL_SWITCH
}

/** Clients append the time to their device's id. */
const deviceOf = ({ did }: BaseInfo) => bytesToText(did).replace(/_?\d+$/, '')
