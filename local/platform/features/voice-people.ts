/*
 * Reports who is in a voice room and tells the room of changes. Listeners on the voice rooms and
 * on the chat turn arrivals, departures and new identities into notices, while two routes list a
 * room's people and switch the caller's own speaker. Every entry for a person is built afresh by
 * describe from the channel's groups, the room and his current stay, so a change has to be stored
 * before it is told.
 */
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { RoleGroupType } from '#common/identity-groups'
import { JoinMode } from '#common/ipc/voice'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { groupsOfMember, highestFirst } from '../identity-groups'
import { viewUser } from '../im/views'
import { findSubChannel, mustView } from '../rights'
import type { SubChannel } from '../state'
import type { Stay } from '../voice/rooms'
import { hasSeat } from '../voice/seats'
import { tellRoom } from '../voice/tell'

const { GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_TEAM_OWNER } =
  RoleGroupType
/**
 * Whoever holds one of these is shown by it, even where he also owns the team.
 */
const MANAGING: number[] = [GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN]
const SPEAKER_OFF = '1'
/** As many as clients show in a row of the side bar. */
const MOST_PEOPLE = 6

const Room = v.object({ firstChannelId: Id, secondChannelId: Id })
const Speaker = v.object({ ...Room.entries, type: v.picklist(['1', '2']) })

/** Who is in a voice room, as its channel's members see it. */
export const voicePeople: Feature = {
  pc(host, platform) {
    const { chat, state, voiceRooms } = platform

    function describe(room: SubChannel, uid: number) {
      const { id, firstChannelId, teamOwnerUid } = room
      const { hashId: hashid, ...names } = viewUser(platform, uid, firstChannelId)
      // A group without a sub-channel takes this room's id by default and so stays; one bound to
      // another room drops out. In room 5, groups bound to nothing, 5 and 7 leave the first two,
      // and the highest of them comes first.
      const [highest] = highestFirst(groupsOfMember(state, uid, firstChannelId)).filter(
        ({ subChannelId = id }) => subChannelId === id,
      )
      const type = highest?.type ?? 0
      const isTeamOwner = uid === teamOwnerUid && !MANAGING.includes(type)
      // Somebody who has left has no stay. Both flags below are then 0, since voiceStatus needs
      // isMuted to be exactly false.
      const stay = voiceRooms.stayOf(uid)
      return {
        uid,
        hashid,
        ...names,
        identityGroupType: isTeamOwner ? GROUP_TYPE_TEAM_OWNER : type,
        themeColor: isTeamOwner ? '' : (highest?.color ?? ''),
        voiceStatus: Number(stay?.isMuted === false),
        isMute: Number(Boolean(stay?.isDeaf)),
        isOnWheat: Number(hasSeat(room, uid)),
      }
    }

    function tell(room: SubChannel, bizType: EnumBizType, concerned: object) {
      // The total counts everybody, the list stops at the limit: with nine people it says 9 and
      // describes six.
      const people = voiceRooms.peopleIn(room)
      tellRoom(platform, room, bizType, {
        voiceUserInfo: {
          total: people.length,
          lastUserInfos: people.slice(0, MOST_PEOPLE).map((uid) => describe(room, uid)),
          ...concerned,
        },
      })
    }
    // Gives undefined when the state no longer has the room, and the listeners then tell nobody.
    const roomOf = ({ info }: Stay) => state.subChannels[info.room_id]
    voiceRooms.listen({
      hasCome(stay) {
        const room = roomOf(stay)
        const userInfo = room && describe(room, stay.info.user_id)
        if (room) tell(room, EnumBizType.VoiceUserListChanged, { userInfo })
      },
      hasGone(stay) {
        const room = roomOf(stay)
        if (room) tell(room, EnumBizType.VoiceUserOut, { uid: stay.info.user_id })
      },
    })
    // Whoever is given another standing has it in the room where he talks as well.
    chat.listen((entry) => {
      // Only an announcement to a single user can concern one person's standing; those to all or
      // to other kinds of receivers are passed over.
      if (!('announcement' in entry) || entry.to === 'all' || !('uid' in entry.to)) return
      const { announcement, to } = entry
      if (announcement.type !== 'notice') return
      if (announcement.bizType !== EnumBizType.UserIdentityModified) return
      const room = voiceRooms.roomOf(to.uid)
      if (!room) return
      // Waits until the code that is running now has finished, so that describe reads the groups
      // as that code leaves them.
      queueMicrotask(() =>
        tell(room, EnumBizType.VoiceUserIdentityChange, { userInfo: describe(room, to.uid) }),
      )
    })

    host.post('/pcgapi/ordnc/voice/info', (request) => {
      const uid = signedInCaller(state, request)
      const room = findSubChannel(state, checkFields(Room, request.body).secondChannelId)
      mustView(state, uid, room)
      // voiceControlStatus is the caller's own: 1 if the whole room is muted or he is among its
      // muted users. channelBanStatus looks at the room alone.
      return success({
        secondChannelId: room.id,
        mode: room.voiceMode ?? JoinMode.AUTO_MODE,
        voiceControlStatus: Number(room.isMuted || Boolean(room.mutedUids?.includes(uid))),
        channelBanStatus: room.isMuted ? 2 : 1,
        chatControlStatus: 0,
        voiceUserInfo: {
          userInfos: voiceRooms.peopleIn(room).map((each) => describe(room, each)),
        },
      })
    })

    host.post('/japi/channel/pc/audio/mic/setUserMute', (request) => {
      const uid = signedInCaller(state, request)
      const { type, secondChannelId } = checkFields(Speaker, request.body)
      const room = findSubChannel(state, secondChannelId)
      const stay = voiceRooms.stayOf(uid)
      // Also refuses a caller who is in no room at all, as undefined differs from any id.
      if (stay?.info.room_id !== room.id) {
        throw new Refusal(BAD_REQUEST, '你不在该语音子频道中')
      }
      // Type 1 makes him deaf and is told as isMute 1, type 2 undoes it. The stay itself is
      // changed, so later lists of the room show it too.
      stay.isDeaf = type === SPEAKER_OFF
      tellRoom(platform, room, EnumBizType.MuteChange, { uid, isMute: Number(stay.isDeaf) })
      return success()
    })
  },
}
