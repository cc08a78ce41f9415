import type { FastifyRequest } from 'fastify'
import { ChannelErrorType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { signedInCaller } from './callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal } from './envelope'
import { groupsOf, groupsOfMember, uidsOf } from './identity-groups'
import type { FirstChannel, State, SubChannel } from './state'

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_NORMAL: normal,
  GROUP_TYPE_BLACK: black,
} = RoleGroupType

/** What a visitor is told of a sub-channel that is for members; clients offer him to join. */
const MEMBERS_ONLY = 10125

/** What somebody may do in a sub-channel. Every route and the chat go by it. */
export interface Rights {
  isMember: boolean
  manages: boolean
  /** Decides who speaks in it, as its managers and its team owner do. */
  leads: boolean
  mayView: boolean
  maySpeak: boolean
}

/** Owners and administrators of a first-level channel. */
export const manages = (state: State, uid: number, firstChannelId: number): boolean =>
  groupsOfMember(state, uid, firstChannelId).some(({ type }) => type === owner || type === admin)

function standingOf(state: State, uid: number, firstChannelId: number): number {
  if (state.firstChannels[firstChannelId]?.ownerUid === uid) return 2
  return manages(state, uid, firstChannelId) ? 1 : 0
}

/** Owners and administrators look after the members who stand below them. */
export function looksAfter(
  state: State,
  uid: number,
  firstChannelId: number,
  memberUid: number,
): boolean {
  const isMember = state.members[firstChannelId]?.[memberUid] !== undefined
  const standing = standingOf(state, uid, firstChannelId)
  return isMember && standing > standingOf(state, memberUid, firstChannelId)
}

/**
 * Somebody's rights in the sub-channels of a first-level channel. What all members may view, visitors
 * may view too.
 */
function rightsAmong(state: State, uid: number, firstChannelId: number) {
  const own = groupsOfMember(state, uid, firstChannelId)
  const isMember = own.length > 0
  const counting = isMember
    ? own
    : groupsOf(state, firstChannelId).filter(({ type }) => type === normal)
  const isManager = own.some(({ type }) => type === owner || type === admin)
  const ban = own.find(({ type }) => type === black)
  return (id: number): Rights => {
    const manages = isManager || own.some(({ subChannelId }) => subChannelId === id)
    return {
      isMember,
      manages,
      leads: manages || (isMember && state.subChannels[id]?.teamOwnerUid === uid),
      mayView:
        manages ||
        ((isMember || !state.subChannels[id]?.isForMembers) &&
          counting.some((group) => group.viewedSubChannelIds.includes(id))),
      maySpeak: ban
        ? ban.voicedSubChannelIds.includes(id)
        : manages || own.some((group) => group.voicedSubChannelIds.includes(id)),
    }
  }
}

export const rightsIn = (state: State, uid: number, { id, firstChannelId }: SubChannel): Rights =>
  rightsAmong(state, uid, firstChannelId)(id)

/** Whether somebody may close the microphone of another one in a voice room, or show him out. */
export function isAbove(state: State, uid: number, memberUid: number, room: SubChannel): boolean {
  const standingIn = (one: number) => {
    const { manages, leads } = rightsIn(state, one, room)
    return standingOf(state, one, room.firstChannelId) + Number(manages) + Number(leads)
  }
  return standingIn(uid) > standingIn(memberUid)
}

/** The same for many sub-channels, of several first-level channels. */
export function rightsOfUser(state: State, uid: number): (subChannel: SubChannel) => Rights {
  const byChannel = new Map<number, (id: number) => Rights>()
  return ({ id, firstChannelId }) => {
    const rightsOf = byChannel.get(firstChannelId) ?? rightsAmong(state, uid, firstChannelId)
    byChannel.set(firstChannelId, rightsOf)
    return rightsOf(id)
  }
}

/** The sub-channels of a first-level channel that somebody may view. */
export function viewableIn(state: State, uid: number, firstChannelId: number): SubChannel[] {
  const rightsOf = rightsAmong(state, uid, firstChannelId)
  return Object.values(state.subChannels).filter(
    (each) => each.firstChannelId === firstChannelId && rightsOf(each.id).mayView,
  )
}

export function mustManage(state: State, request: FastifyRequest, firstChannelId: number): number {
  const uid = signedInCaller(state, request)
  if (manages(state, uid, firstChannelId)) return uid
  throw new Refusal(NOT_ALLOWED, '没有管理该频道的权限')
}

/** Answers the member, whom the caller must look after. */
export function mustLookAfter(
  state: State,
  request: FastifyRequest,
  { firstChannelId, hashUid }: { firstChannelId: number; hashUid: string },
): number {
  const caller = signedInCaller(state, request)
  const [uid = 0] = uidsOf(state, firstChannelId, [hashUid])
  if (looksAfter(state, caller, firstChannelId, uid)) return uid
  throw new Refusal(NOT_ALLOWED, '没有管理该成员的权限')
}

export function findFirstChannel({ firstChannels }: State, id: number): FirstChannel {
  const channel = firstChannels[id]
  if (channel) return channel
  throw new Refusal(ChannelErrorType.inExistence, '频道不存在')
}

export function findSubChannel({ subChannels }: State, id: number): SubChannel {
  const subChannel = subChannels[id]
  if (subChannel) return subChannel
  throw new Refusal(BAD_REQUEST, '该子频道不存在')
}

/** The rights of somebody who may view the sub-channel at least. */
export function mustView(state: State, uid: number, subChannel: SubChannel): Rights {
  const rights = rightsIn(state, uid, subChannel)
  if (rights.mayView) return rights
  if (rights.isMember) throw new Refusal(NOT_ALLOWED, '你没有权限访问该子频道')
  throw new Refusal(MEMBERS_ONLY, '加入频道后可以查看该子频道')
}

export function mustLead(state: State, request: FastifyRequest, room: SubChannel): number {
  const uid = signedInCaller(state, request)
  if (rightsIn(state, uid, room).leads) return uid
  throw new Refusal(NOT_ALLOWED, '没有管理该语音子频道的权限')
}

export function mustManageSubChannel(
  state: State,
  request: FastifyRequest,
  subChannel: SubChannel,
): number {
  const uid = signedInCaller(state, request)
  if (rightsIn(state, uid, subChannel).manages) return uid
  throw new Refusal(NOT_ALLOWED, '没有管理该子频道的权限')
}
