import { without } from 'es-toolkit'
import { SubChannelGroupType, SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { addFixedGroups, addSubChannelAdmins, groupsOf } from './identity-groups'
import { avatarOf, bannerOf } from './pictures'
import type { FirstChannel, Group, IdentityGroup, State, SubChannel } from './state'

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_NORMAL: normal,
} = RoleGroupType

type NewFirstChannel = Partial<FirstChannel> & Pick<FirstChannel, 'name' | 'type' | 'ownerUid'>

/** Without sub-channels; its owner isn't made a member here. */
export function addFirstChannel(state: State, channel: NewFirstChannel): FirstChannel {
  const { id = state.lastFirstChannelId + 1 } = channel
  const added: FirstChannel = {
    imPath: 'native',
    avatar: avatarOf(id),
    banner: bannerOf(id),
    defaultSubChannelId: 0,
    groupIds: [],
    ...channel,
    id,
  }
  state.firstChannels[id] = added
  state.lastFirstChannelId = Math.max(state.lastFirstChannelId, id)
  addFixedGroups(state, added)
  return added
}

export function addSubChannelGroup(
  state: State,
  { id: firstChannelId, groupIds }: FirstChannel,
  name: string,
  type: number = SubChannelGroupType.normal,
): Group {
  const id = 1 + Math.max(0, ...Object.keys(state.groups).map(Number))
  const added = { id, firstChannelId, name, type, subChannelIds: [] }
  state.groups[id] = added
  groupIds.push(id)
  return added
}

/** Rooms outside of all groups stand in one without a name, which clients know by the number 0. */
export const groupNumber = ({ id, name }: Group): number => (name ? id : 0)

export const groupsIn = (state: State, firstChannelId: number): Group[] =>
  (state.firstChannels[firstChannelId]?.groupIds ?? []).flatMap((id) => state.groups[id] ?? [])

/** Where a first-level channel has its rooms outside of all groups: above them, if there were none. */
export function ungroupedIn(state: State, channel: FirstChannel): Group {
  const known = groupsIn(state, channel.id).find((group) => groupNumber(group) === 0)
  if (known) return known
  const added = addSubChannelGroup(state, channel, '')
  channel.groupIds = [added.id, ...without(channel.groupIds, added.id)]
  return added
}

export type NewSubChannel = Partial<SubChannel> & Pick<SubChannel, 'name'>

/** Everybody may view it and speak in it. */
export function addSubChannel(state: State, group: Group, subChannel: NewSubChannel): SubChannel {
  const { firstChannelId } = group
  const { id = state.lastSubChannelId + 1 } = subChannel
  const added: SubChannel = { firstChannelId, type: SubChannelType.chat, ...subChannel, id }
  state.subChannels[id] = added
  state.lastSubChannelId = Math.max(state.lastSubChannelId, id)
  group.subChannelIds.push(added.id)
  const channel = state.firstChannels[firstChannelId]
  if (channel) channel.defaultSubChannelId ||= added.id
  const everybody = groupsOf(state, firstChannelId).find(({ type }) => type === normal)
  everybody?.viewedSubChannelIds.push(added.id)
  everybody?.voicedSubChannelIds.push(added.id)
  addSubChannelAdmins(state, added.id, firstChannelId)
  return added
}

/** To the end of another group of its channel. Where it is linked in, it stays. */
export function moveSubChannel(
  state: State,
  { id, firstChannelId }: SubChannel,
  target: Group,
): void {
  for (const group of groupsIn(state, firstChannelId)) {
    group.subChannelIds = without(group.subChannelIds, id)
  }
  target.subChannelIds.push(id)
}

/** Leaves its identity groups and its place in the side bar as well. */
export function removeSubChannel(state: State, subChannel: SubChannel): void {
  const { id, firstChannelId } = subChannel
  delete state.subChannels[id]
  for (const toDo of Object.values(state.toDos)) {
    if (toDo.subChannelId === id) delete state.toDos[toDo.id]
  }
  for (const group of Object.values(state.groups)) {
    group.subChannelIds = without(group.subChannelIds, id)
  }
  for (const group of groupsOf(state, firstChannelId)) {
    if (group.subChannelId === id) delete state.identityGroups[group.id]
    for (const right of ['viewed', 'voiced'] as const) withdraw(group, right, id)
  }
  const channel = state.firstChannels[firstChannelId]
  if (channel?.defaultSubChannelId === id) {
    const left = groupsIn(state, firstChannelId).flatMap((group) => group.subChannelIds)
    channel.defaultSubChannelId = left[0] ?? 0
  }
}

export type Right = 'viewed' | 'voiced'

const listOf = (group: IdentityGroup, right: Right) => group[`${right}SubChannelIds`]

function withdraw(group: IdentityGroup, right: Right, subChannelId: number): void {
  group[`${right}SubChannelIds`] = listOf(group, right).filter((id) => id !== subChannelId)
}

/** Gives a right in a sub-channel to these identity groups, or without one to everybody. */
export function setRight(
  state: State,
  { id, firstChannelId }: SubChannel,
  right: Right,
  identityGroupIds: readonly number[],
): void {
  for (const group of groupsOf(state, firstChannelId)) {
    const isForAll = identityGroupIds.length === 0
    if (isForAll && group.type !== normal) continue
    withdraw(group, right, id)
    if (isForAll || identityGroupIds.includes(group.id)) listOf(group, right).push(id)
  }
}

/**
 * The identity groups that have a right in a sub-channel, always with those of its owner and
 * administrators; none where everybody has it.
 */
export function groupsWithRight(
  state: State,
  { id, firstChannelId }: SubChannel,
  right: Right,
): IdentityGroup[] {
  const groups = groupsOf(state, firstChannelId)
  const hasRight = (group: IdentityGroup) => listOf(group, right).includes(id)
  return groups.some((group) => group.type === normal && hasRight(group))
    ? []
    : groups.filter((group) => group.type === owner || group.type === admin || hasRight(group))
}
