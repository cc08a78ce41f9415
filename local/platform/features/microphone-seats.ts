import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { viewUser } from '../im/views'
import { findSubChannel, mustLead, mustView, rightsIn } from '../rights'
import type { SubChannel } from '../state'
import { giveSeats, hasSeat, isTeam, removeSeat } from '../voice/seats'
import { tellPerson, tellRoom } from '../voice/tell'

const PATH = '/japi/channel/pc/audio'
const ACCEPTED = 1
const REFUSED = 2
/** Clients tell an applicant, and nobody else, that he was let up. */
const AFTER_APPLICATION = 2
const AT_ONCE = 1
const BY_HIMSELF = 2
const BY_OTHERS = 1

const Room = v.object({ firstChannelId: Id, secondChannelId: Id })
const Target = v.object({ ...Room.entries, targetUid: Id })
const Member = v.object({ ...Room.entries, toUid: Id })
const Reply = v.object({ ...Room.entries, status: v.picklist(['1', '2']) })

/** Who may speak in a room in team mode, and who would like to. */
export const microphoneSeats: Feature = {
  pc(host, platform) {
    const { state, voiceRooms } = platform

    const findRoom = (body: unknown) =>
      findSubChannel(state, checkFields(Room, body).secondChannelId)

    function letUp(room: SubChannel, uids: number[], subType: number): void {
      giveSeats(room, uids)
      tellRoom(platform, room, EnumBizType.VoiceGroupMicroApplyResult, {
        uids,
        result: ACCEPTED,
        subType,
      })
    }
    function takeDown(room: SubChannel, uid: number, leaveType: number): void {
      if (!isTeam(room)) throw new Refusal(BAD_REQUEST, '当前为自由模式')
      voiceRooms.mustBeIn(room, uid)
      removeSeat(room, uid)
      voiceRooms.silence(room)
      tellRoom(platform, room, EnumBizType.VoiceGroupLeaveMicro, { uid, leaveType })
    }

    host.post(`${PATH}/mic/queryApplyList`, (request) => {
      const room = findRoom(request.body)
      mustView(state, signedInCaller(state, request), room)
      return success(
        (room.applicantUids ?? []).map((uid) => ({
          uid,
          ...viewUser(platform, uid, room.firstChannelId),
        })),
      )
    })

    host.post(`${PATH}/mic/applyMic`, (request) => {
      const uid = signedInCaller(state, request)
      const room = findRoom(request.body)
      voiceRooms.mustBeIn(room, uid)
      if (hasSeat(room, uid)) throw new Refusal(BAD_REQUEST, '你已在麦上')
      if (rightsIn(state, uid, room).leads) letUp(room, [uid], AT_ONCE)
      else if (!room.applicantUids?.includes(uid)) {
        room.applicantUids = [...(room.applicantUids ?? []), uid]
        const { nickname, avatar } = viewUser(platform, uid, room.firstChannelId)
        tellRoom(platform, room, EnumBizType.VoiceGroupMicroApply, { uid, nickname, avatar })
      }
      return success()
    })

    host.post(`${PATH}/mic/cancelMic`, (request) => {
      const uid = signedInCaller(state, request)
      const room = findRoom(request.body)
      room.applicantUids = room.applicantUids?.filter((one) => one !== uid)
      tellRoom(platform, room, EnumBizType.VoiceGroupCancelApply, { uid })
      return success()
    })

    host.post(`${PATH}/mic/offMic`, (request) => {
      takeDown(findRoom(request.body), signedInCaller(state, request), BY_HIMSELF)
      return success()
    })

    /** With one applicant, or all of them. */
    function answer(path: string, isAccepted: boolean, isForAll: boolean) {
      host.post(`${PATH}/mic/${path}`, (request) => {
        const room = findRoom(request.body)
        mustLead(state, request, room)
        const applicants = room.applicantUids ?? []
        const uids = isForAll ? applicants : [checkFields(Target, request.body).targetUid]
        if (!uids.every((uid) => applicants.includes(uid))) {
          throw new Refusal(BAD_REQUEST, '该用户已取消申请')
        }
        if (isAccepted) letUp(room, uids, AFTER_APPLICATION)
        else {
          room.applicantUids = applicants.filter((uid) => !uids.includes(uid))
          tellRoom(platform, room, EnumBizType.VoiceGroupMicroApplyResult, {
            uids,
            result: REFUSED,
          })
        }
        return success()
      })
    }
    answer('agree', true, false)
    answer('agreeAll', true, true)
    answer('reject', false, false)
    answer('rejectAll', false, true)

    host.post(`${PATH}/manage/offMic`, (request) => {
      const { toUid } = checkFields(Member, request.body)
      const room = findRoom(request.body)
      mustLead(state, request, room)
      takeDown(room, toUid, BY_OTHERS)
      return success()
    })

    host.post(`${PATH}/manage/inviteOnMic`, (request) => {
      const { targetUid } = checkFields(Target, request.body)
      const room = findRoom(request.body)
      const uid = mustLead(state, request, room)
      voiceRooms.mustBeIn(room, targetUid)
      const stay = voiceRooms.stayOf(targetUid)
      if (stay) stay.invitedBy = uid
      const { nickname } = viewUser(platform, uid, room.firstChannelId)
      tellPerson(platform, room, targetUid, EnumBizType.VoiceGroupInvite, { nickname })
      return success()
    })

    host.post(`${PATH}/user/inviteStatus`, (request) => {
      const uid = signedInCaller(state, request)
      const { status } = checkFields(Reply, request.body)
      const room = findRoom(request.body)
      const stay = voiceRooms.stayOf(uid)
      if (stay?.info.room_id !== room.id || stay.invitedBy === undefined) {
        throw new Refusal(BAD_REQUEST, '邀请已失效')
      }
      const inviter = stay.invitedBy
      stay.invitedBy = undefined
      if (Number(status) === ACCEPTED) letUp(room, [uid], AT_ONCE)
      else {
        const { nickname } = viewUser(platform, uid, room.firstChannelId)
        tellPerson(platform, room, inviter, EnumBizType.VoiceGroupInviteRefuse, { nickname })
      }
      return success()
    })
  },
}
