/*
 * Lets those who lead a voice room change its mode, mute people or the whole room, name its team
 * owner and put somebody out. The handlers find the room, check the caller, carry out the change
 * and tell the clients concerned. Muting or removing one person asks isAbove as well, so leading
 * the room isn't enough for that. People are looked up among those in the room, by hashed id
 * through findPerson or by uid through mustBeIn.
 */
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { JoinMode } from '#common/ipc/voice'
import { KickType } from '#common/voice/signalling/schema.js'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findSubChannel, isAbove, mustLead, rightsIn } from '../rights'
import type { SubChannel } from '../state'
import { giveSeats, isTeam } from '../voice/seats'
import { tellPerson, tellRoom } from '../voice/tell'

const PATH = '/japi/channel/pc'
const OPEN = 1
const MUTED = 2

const Room = v.object({ firstChannelId: Id, secondChannelId: Id })
const Mode = v.object({
  ...Room.entries,
  changeModeType: v.pipe(Id, v.picklist(Object.values(JoinMode))),
})
/**
 * A single person has to be named for type '1'; type '2' means the whole room and needs no target.
 */
const Muting = v.variant('type', [
  v.object({ ...Room.entries, type: v.literal('1'), targetHashUid: v.string() }),
  v.object({ ...Room.entries, type: v.literal('2') }),
])
const Owner = v.object({ ...Room.entries, toUid: Id })
const Guest = v.object({ secondChannelId: Id, hashId: v.string() })

/** What managers and team owners decide about a voice room and the people in it. */
export const leadingVoiceRooms: Feature = {
  pc(host, platform) {
    const { signalAgents, state, voiceRooms } = platform

    // Looks only among those who are in the room now, so an account that exists but has left is
    // refused like an unknown one.
    function findPerson(room: SubChannel, hashId: string): number {
      const isMeant = (uid: number) => state.accounts[uid]?.hashUid === hashId
      const uid = voiceRooms.peopleIn(room).find(isMeant)
      if (uid !== undefined) return uid
      throw new Refusal(BAD_REQUEST, '该用户不在语音子频道中')
    }
    function mustBeAbove(caller: number, uid: number, room: SubChannel): void {
      if (!isAbove(state, caller, uid, room)) throw new Refusal(NOT_ALLOWED, '没有管理该成员的权限')
    }

    host.post(`${PATH}/audio/manage/switchMode`, (request) => {
      const { secondChannelId, changeModeType } = checkFields(Mode, request.body)
      const room = findSubChannel(state, secondChannelId)
      mustLead(state, request, room)
      // Who is there already goes on speaking.
      if (!isTeam(room) || changeModeType === JoinMode.AUTO_MODE) {
        giveSeats(room, voiceRooms.peopleIn(room))
      }
      // Set after the seats, so that isTeam above still judges the room as it was.
      room.voiceMode = changeModeType
      tellRoom(platform, room, EnumBizType.ModeChannelType, { channelType: changeModeType })
      return success()
    })

    for (const [path, isMuted] of [
      ['mute', true],
      ['unmute', false],
    ] as const) {
      host.post(`${PATH}/second/member/audio/${path}`, (request) => {
        const fields = checkFields(Muting, request.body)
        const room = findSubChannel(state, fields.secondChannelId)
        const caller = mustLead(state, request, room)
        if (fields.type === '1') {
          const uid = findPerson(room, fields.targetHashUid)
          mustBeAbove(caller, uid, room)
          // Taking the uid out first keeps it from being listed twice: with 4 and 7 muted, muting
          // 7 again gives 4, 7, and unmuting it gives 4.
          const others = room.mutedUids?.filter((one) => one !== uid) ?? []
          room.mutedUids = isMuted ? [...others, uid] : others
          // Lifting one person's mute in a muted room still sends 1, as Number(false || true),
          // because the room's own mute goes on.
          tellPerson(platform, room, uid, EnumBizType.VoiceUserStatusChanged, {
            voiceControlStatus: Number(isMuted || Boolean(room.isMuted)),
            chatControlStatus: 0,
            targetUids: [uid],
            toast: isMuted ? '你已被管理员闭麦' : '管理员已允许你开麦',
          })
        } else {
          room.isMuted = isMuted
          // Clients take the room's opening for their user's as well.
          if (!isMuted) room.mutedUids = []
          const status = isMuted ? MUTED : OPEN
          tellRoom(platform, room, EnumBizType.VoiceStatusChanged, { status, excludeUids: [] })
        }
        // Called once for both kinds, after mutedUids and isMuted have their new values.
        voiceRooms.silence(room)
        return success()
      })
    }

    host.post(`${PATH}/audio/manage/setTeamOwner`, (request) => {
      const { secondChannelId, toUid: uid } = checkFields(Owner, request.body)
      const room = findSubChannel(state, secondChannelId)
      mustLead(state, request, room)
      voiceRooms.mustBeIn(room, uid)
      // Being in the room doesn't make somebody a member of the channel, and a team owner has to
      // be both.
      if (!rightsIn(state, uid, room).isMember) throw new Refusal(BAD_REQUEST, '该用户不在频道中')
      room.teamOwnerUid = uid
      tellRoom(platform, room, EnumBizType.TeamOwnerChange, { uid })
      return success()
    })

    host.post(`${PATH}/user/audioHangUp`, (request) => {
      const { secondChannelId, hashId } = checkFields(Guest, request.body)
      const room = findSubChannel(state, secondChannelId)
      const uid = findPerson(room, hashId)
      mustBeAbove(signedInCaller(state, request), uid, room)
      const stay = voiceRooms.stayOf(uid)
      const base_info = { user_id: uid, room_id: room.id }
      // Without a stay there is nobody to signal, but the person is still shown out.
      if (stay) signalAgents.tell(stay, 'kick_event', { base_info, kt: KickType.KT_FORCE_USER })
      voiceRooms.showOut(room, uid)
      return success()
    })
  },
}
