import { partition } from 'es-toolkit'
import * as v from 'valibot'
import { RoleGroupType } from '#common/identity-groups'
import { MEMBER_LIST_RIGHT_MENU_PERMISSION as points } from '#common/permission-points'
import { isBanned } from '../bans'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { lookOf } from '../identity-group-records'
import { groupsOf, groupsOfMember, highestFirst } from '../identity-groups'
import { describeInList, liveRoomOf, marksOfRobot } from '../member-records'
import { findFirstChannel, isAbove, looksAfter, rightsIn } from '../rights'
import { fullNameOf, kindOf } from '../robots'
import type { IdentityGroup, State, SubChannel } from '../state'

const DAY = 24 * 60 * 60 * 1000
const { GROUP_TYPE_NORMAL: normal } = RoleGroupType

const Member = v.object({
  firstChannelId: Id,
  secondChannelId: v.optional(v.string()),
  hashId: v.string(),
})

/** One member, and what the caller may do with him. */
export const memberCards: Feature = {
  pc(host, platform) {
    const { state } = platform

    host.get('/japi/channel/pc/v3/user/card', (request) => {
      const caller = signedInCaller(state, request)
      const { firstChannelId, secondChannelId, hashId } = checkFields(Member, request.query)
      findFirstChannel(state, firstChannelId)
      const account = Object.values(state.accounts).find(({ hashUid }) => hashUid === hashId)
      if (!account) throw new Refusal(BAD_REQUEST, '用户不存在')
      const { uid } = account
      const { joinedAt } = state.members[firstChannelId]?.[uid] ?? {}
      const voiceRoom = platform.voiceRooms.roomOf(uid)
      const isHere = voiceRoom?.id === Number(secondChannelId)
      const isInside = state.members[firstChannelId]?.[caller] !== undefined
      const groups = highestFirst(groupsOf(state, firstChannelId)).filter(
        ({ type }) => type !== normal,
      )
      const own = new Set(groupsOfMember(state, uid, firstChannelId))
      const [subChannelAdmins, others] = partition(
        groups.filter((group) => own.has(group)),
        ({ subChannelId }) => subChannelId !== undefined,
      )
      return success({
        ...describeInList(platform, firstChannelId, uid),
        userType: 0,
        ...cardOfRobot(state, uid),
        joinDay: joinedAt === undefined ? 0 : Math.floor((Date.now() - joinedAt) / DAY),
        forbidVoiceStatus: Number(isBanned(state, firstChannelId, uid)),
        forbidAudioStatus: Number(Boolean(isHere && voiceRoom.mutedUids?.includes(uid))),
        userIdentityGroupList: others.map((group) => describe(state, group)),
        userSubAdminIdentityGroupList: subChannelAdmins.map((group) => describe(state, group)),
        userRightMenuList: [
          ...(isInside ? [points.AT, points.PRIVATE] : []),
          ...(looksAfter(state, caller, firstChannelId, uid)
            ? [points.FORBID_VOICE, points.ADD_GROUP, points.REMOVE]
            : []),
          ...(voiceRoom ? voicePoints(platform, voiceRoom, isHere, caller, uid) : []),
        ],
        menuIdentityGroupList: groups.map((group) => describe(state, group)),
        userCardJumpInfo: {
          rid: liveRoomOf(state, uid)?.id,
          firstChannelId: voiceRoom?.firstChannelId,
          secondChannelId: voiceRoom?.id,
          hashUid: hashId,
        },
      })
    })
  },
}

function cardOfRobot(state: State, uid: number) {
  const robot = state.robots[uid]
  if (!robot) return undefined
  const cmdList = robot.commands.map((command) => ({
    key: command.key,
    cmd: fullNameOf(command),
    cmdDesc: command.description,
    cmdId: command.id,
    cmdType: kindOf(command),
    status: 0,
  }))
  return {
    ...marksOfRobot(state, uid),
    robotDesc: robot.description,
    robotCmdGroupList: [{ cmdGroupId: 1, cmdGroupName: '指令', cmdList }],
  }
}

/** For those who are in a voice room together; its own matters are decided where it is shown. */
function voicePoints(
  { state, voiceRooms }: Platform,
  room: SubChannel,
  isShown: boolean,
  caller: number,
  uid: number,
): string[] {
  if (caller === uid || voiceRooms.stayOf(caller)?.info.room_id !== room.id) return []
  if (!isShown) return [points.VOLUME]
  const { leads } = rightsIn(state, caller, room)
  const canOwn = rightsIn(state, uid, room).isMember && room.teamOwnerUid !== uid
  const isOwner = room.teamOwnerUid === caller
  return [
    points.VOLUME,
    ...(leads ? [points.INVITEJOINVOICE, points.LEAVEVOICE] : []),
    ...(leads && canOwn ? [isOwner ? points.TRANSFERTEAMOWNER : points.SETTEAMOWNER] : []),
    ...(isAbove(state, caller, uid, room) ? [points.SWITCH_VOICE, points.HANGUP] : []),
  ]
}

function describe(state: State, group: IdentityGroup) {
  const { name, type, createType, color } = lookOf(group)
  return {
    identityGroupId: String(group.id),
    identityGroupName: name,
    identityGroupType: type,
    identityGroupCreateType: createType,
    color,
    ...(group.subChannelId && {
      secondChannelName: state.subChannels[group.subChannelId]?.name ?? '',
    }),
  }
}
