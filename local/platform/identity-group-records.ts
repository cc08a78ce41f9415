/*
 * Turns the identity groups of a channel into the records that clients receive, without changing
 * the state. The list of groups depends on who asks, because it says what he may edit; the
 * description of a single group and the survey of sub-channel administrators do not. All of them
 * share the same basic look, in which names are already escaped, so callers must not escape them
 * again.
 */
import { escape as escapeHtml, partition, uniq } from 'es-toolkit'
import { SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { groupsOf, highestFirst, membersOf } from './identity-groups'
import { manages } from './rights'
import type { IdentityGroup, State } from './state'

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_SUB_ADMIN: subChannelAdmin,
  GROUP_TYPE_DIY: custom,
  GROUP_TYPE_NORMAL: normal,
  GROUP_TYPE_BLACK: black,
  GROUP_TYPE_ROBOT: robot,
} = RoleGroupType

/** Nobody can mention these. */
const noNames: number[] = [normal, black, robot]

/** Names go out escaped for HTML, with the apostrophe as clients look for it. */
const escaped = (text: string) => escapeHtml(text).replaceAll('&#39;', '&#039;')

/** The administrators of all sub-channels are one entry together, without an id. */
export function listGroups(state: State, firstChannelId: number, uid: number) {
  const canManage = manages(state, uid, firstChannelId)
  const isOwner = state.firstChannels[firstChannelId]?.ownerUid === uid
  const isFixed = ({ type }: IdentityGroup) => type === owner || type === normal || type === robot
  // Only the channel's owner changes who is an administrator. Another manager gets true for a
  // custom group, but false for the administrators and for the fixed groups of owner, normal
  // members and robots.
  const canEditMember = (group: IdentityGroup) =>
    group.type === admin ? isOwner : canManage && !isFixed(group)
  const groups = highestFirst(groupsOf(state, firstChannelId))
  const admins = groups.filter(({ type }) => type === subChannelAdmin)
  // Somebody who looks after several sub-channels counts once: members 4 and 5 of one group and 5
  // and 6 of another make 3.
  const count = uniq(admins.flatMap((group) => membersOf(state, group))).length
  return groups.flatMap((group) => {
    if (group.type !== subChannelAdmin) {
      return {
        ...lookOf(group),
        identityGroupId: String(group.id),
        count: membersOf(state, group).length,
        canDel: canManage && group.type === custom,
        canEdit: canManage,
        canEditColor: canManage,
        canEditMember: canEditMember(group),
        canEditTagName: canManage,
      }
    }
    // The first of these groups stands for all of them; the others give an empty list, which
    // flatMap drops.
    if (group !== admins[0]) return []
    return {
      ...lookOf(group),
      count,
      canEdit: canManage,
      subChannelAdminCount: count,
      subChannelAdminColor: group.color,
    }
  })
}

/** What stands beside a member's name where the group is shown. */
export const tagOf = ({ tagName, name }: IdentityGroup) => escaped(tagName || name)

/**
 * Spread into the list entries as well as the full description, so a field added here reaches
 * clients through both.
 */
export const lookOf = ({ name, color, type, createType }: IdentityGroup) => ({
  name: escaped(name),
  color,
  type,
  createType,
})

export function describeGroup(state: State, group: IdentityGroup) {
  const isVoice = (id: number) => state.subChannels[id]?.type === SubChannelType.voice
  // Whatever is not known to be a voice room lands in the second list, even an id that the state
  // lacks: with 1 a voice room, 2 a text room and 3 unknown, audio is 1 and voiced is 2 and 3.
  const [audio, voiced] = partition(group.voicedSubChannelIds, isVoice)
  return {
    ...lookOf(group),
    identityGroupId: String(group.id),
    tagName: escaped(group.tagName),
    showTagName: Number(group.showsTag),
    onlyManageAtStatus: Number(group.isMentionedByManagersOnly),
    enableIdentityOnlyManageAt: Number(!noNames.includes(group.type)),
    fansAttributeTypes: group.fansAttributes,
    viewedSecondChannelIdList: group.viewedSubChannelIds,
    voicedSecondChannelIdList: voiced,
    audioSecondChannelIdList: audio,
  }
}

/** Who looks after which sub-channel, in the order of the side bar. */
export function describeSubChannelAdmins(state: State, firstChannelId: number) {
  const admins = groupsOf(state, firstChannelId).filter(({ type }) => type === subChannelAdmin)
  const [first] = admins
  if (!first) return null
  // The first group's settings speak for all administrators here, so its id is left out; each
  // sub-channel below carries the id of its own group.
  const { identityGroupId, ...description } = describeGroup(state, first)
  // Ids without a group in the state are skipped, and the order of groupIds is kept.
  const groups = state.firstChannels[firstChannelId]?.groupIds.flatMap(
    (id) => state.groups[id] ?? [],
  )
  // A section without a name goes out with groupId 0. One whose sub-channels have no
  // administrators stays, with an empty itemVoList.
  return {
    ...description,
    groupVoList: groups?.map(({ id, name, subChannelIds }) => ({
      groupId: name ? id : 0,
      groupName: name,
      itemVoList: subChannelIds.flatMap((subChannelId) => {
        const subChannel = state.subChannels[subChannelId]
        const group = admins.find((one) => one.subChannelId === subChannelId)
        return subChannel && group
          ? {
              identityGroupId: String(group.id),
              secondChannelId: subChannelId,
              name: subChannel.name,
              type: subChannel.type,
              count: membersOf(state, group).length,
            }
          : []
      }),
    })),
  }
}
