import { sortBy } from 'es-toolkit'
import {
  FANS_ATTRIBUTE_TYPE,
  IDENTITY_GROUP_CREATE_TYPE,
  RoleGroupType,
} from '#common/identity-groups'
import { BAD_REQUEST, Refusal } from './envelope'
import type { FirstChannel, IdentityGroup, State } from './state'

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_SUB_ADMIN: subChannelAdmin,
  GROUP_TYPE_NORMAL: normal,
  GROUP_TYPE_DIY: custom,
  GROUP_TYPE_BLACK: black,
  GROUP_TYPE_ROBOT: robot,
} = RoleGroupType
const { FANS_ATTRIBUTE_TYPE_DIAMOND_FANS: diamondFans, FANS_ATTRIBUTE_TYPE_DIY_FANS_LEVEL: level } =
  FANS_ATTRIBUTE_TYPE
const BY_STANDING: number[] = [owner, admin, subChannelAdmin, custom, robot, normal, black]

const fixed = [
  [owner, '频道主', '#f0a020'],
  [admin, '管理员', '#3fa372'],
  [normal, '全体成员', '#8a93a6'],
  [black, '小黑屋', '#5a6070'],
] as const

/** What every first-level channel has from its first day. */
export function addFixedGroups(state: State, { id: firstChannelId }: FirstChannel): void {
  for (const [type, name, color] of fixed) addGroup(state, { firstChannelId, type, name, color })
}

/** Each sub-channel has administrators of its own. */
export function addSubChannelAdmins(state: State, subChannelId: number, firstChannelId: number) {
  const look = { name: '子频道管理员', color: '#4a8fd9' }
  addGroup(state, { firstChannelId, subChannelId, type: subChannelAdmin, ...look })
}

type NewGroup = Partial<IdentityGroup> &
  Pick<IdentityGroup, 'firstChannelId' | 'type' | 'name' | 'color'>

export function addGroup(state: State, group: NewGroup): IdentityGroup {
  // Integer keys come in ascending order.
  const id = 1 + Number(Object.keys(state.identityGroups).at(-1) ?? 9000)
  const added = {
    id,
    createType: IDENTITY_GROUP_CREATE_TYPE.NORMAL_CREATE,
    tagName: '',
    showsTag: false,
    isMentionedByManagersOnly: false,
    memberUids: [],
    fansAttributes: [],
    viewedSubChannelIds: [],
    voicedSubChannelIds: [],
    ...group,
  }
  state.identityGroups[id] = added
  return added
}

export const groupsOf = ({ identityGroups }: State, firstChannelId: number): IdentityGroup[] =>
  Object.values(identityGroups).filter((group) => group.firstChannelId === firstChannelId)

export const highestFirst = (groups: IdentityGroup[]): IdentityGroup[] =>
  sortBy(groups, [({ type }) => BY_STANDING.indexOf(type), ({ rank, id }) => rank ?? id])

export function membersOf(state: State, group: IdentityGroup): number[] {
  if (group.type === owner) return [state.firstChannels[group.firstChannelId]?.ownerUid ?? 0]
  const members = state.members[group.firstChannelId] ?? {}
  if (group.type === normal) {
    const uids = Object.keys(members).map(Number)
    return uids.filter((uid) => !state.robots[uid])
  }
  if (isOfFans(group)) {
    const uids = Object.keys(members).map(Number)
    return uids.filter((uid) => belongsTo(state, group, uid))
  }
  return group.memberUids.filter((uid) => members[uid])
}

/** The user's identity groups in a first-level channel; none for visitors. */
export const groupsOfMember = (state: State, uid: number, firstChannelId: number) =>
  state.members[firstChannelId]?.[uid]
    ? groupsOf(state, firstChannelId).filter((group) => belongsTo(state, group, uid))
    : []

function belongsTo(state: State, group: IdentityGroup, uid: number): boolean {
  if (group.type === owner) return state.firstChannels[group.firstChannelId]?.ownerUid === uid
  if (!isOfFans(group)) return group.type === normal || group.memberUids.includes(uid)
  const badge = state.firstChannels[group.firstChannelId]?.fanBadges?.[uid]
  return group.fansAttributes.some(
    ({ fansAttributeType: type, value }) =>
      (type === diamondFans && badge?.isDiamond) ||
      (type === level && badge !== undefined && badge.level >= value),
  )
}

/** They come and go by what they are. */
export const isOfFans = ({ createType }: IdentityGroup): boolean =>
  createType === IDENTITY_GROUP_CREATE_TYPE.FANS_CREATE

export const isFilledByHand = (group: IdentityGroup): boolean =>
  group.type !== owner && group.type !== normal && group.type !== robot && !isOfFans(group)

export function findGroup(
  { identityGroups }: State,
  { firstChannelId, identityGroupId }: { firstChannelId: number; identityGroupId: number },
): IdentityGroup {
  const group = identityGroups[identityGroupId]
  if (group?.firstChannelId === firstChannelId) return group
  throw new Refusal(BAD_REQUEST, '身份组不存在')
}

/** Clients know members by their hashed ids. */
export function uidsOf(state: State, firstChannelId: number, hashUids: string[]): number[] {
  const uids = Object.keys(state.members[firstChannelId] ?? {}).map(Number)
  return hashUids.map((hashUid) => {
    const uid = uids.find((one) => state.accounts[one]?.hashUid === hashUid)
    if (uid === undefined) throw new Refusal(BAD_REQUEST, '该用户不在频道中')
    return uid
  })
}
