import { escape as escapeHtml, partition, sortBy, uniq } from 'es-toolkit'
import { SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { groupsOf, isFilledByHand, membersOf } from './identity-groups'
import { manages } from './rights'
import type { IdentityGroup, State } from './state'

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_SUB_ADMIN: subChannelAdmin,
  GROUP_TYPE_DIY: custom,
  GROUP_TYPE_NORMAL: normal,
  GROUP_TYPE_BLACK: black,
} = RoleGroupType
const LIST_ORDER: number[] = [owner, admin, subChannelAdmin, custom, normal, black]

/** Names go out escaped for HTML, with the apostrophe as clients look for it. */
const escaped = (text: string) => escapeHtml(text).replaceAll('&#39;', '&#039;')

/** The administrators of all sub-channels are one entry together, without an id. */
export function listGroups(state: State, firstChannelId: number, uid: number) {
  const canManage = manages(state, uid, firstChannelId)
  const [admins, groups] = partition(
    groupsOf(state, firstChannelId),
    ({ type }) => type === subChannelAdmin,
  )
  const entries = groups.map((group) => ({
    ...lookOf(group),
    identityGroupId: String(group.id),
    count: membersOf(state, group).length,
    canDel: canManage && group.type === custom,
    canEdit: canManage,
    canEditColor: canManage,
    canEditMember: canManage && isFilledByHand(group),
    canEditTagName: canManage,
  }))
  const count = uniq(admins.flatMap(({ memberUids }) => memberUids)).length
  const together = admins.slice(0, 1).map((group) => ({
    ...lookOf(group),
    count,
    canEdit: canManage,
    subChannelAdminCount: count,
    subChannelAdminColor: group.color,
  }))
  return highestFirst([...entries, ...together])
}

export const highestFirst = <Group extends { type: number }>(groups: Group[]): Group[] =>
  sortBy(groups, [({ type }) => LIST_ORDER.indexOf(type)])

export const lookOf = ({ name, color, type, createType }: IdentityGroup) => ({
  name: escaped(name),
  color,
  type,
  createType,
})

export function describeGroup(state: State, group: IdentityGroup) {
  const isVoice = (id: number) => state.subChannels[id]?.type === SubChannelType.voice
  const [audio, voiced] = partition(group.voicedSubChannelIds, isVoice)
  return {
    ...lookOf(group),
    identityGroupId: String(group.id),
    tagName: escaped(group.tagName),
    showTagName: Number(group.showsTag),
    onlyManageAtStatus: Number(group.isMentionedByManagersOnly),
    enableIdentityOnlyManageAt: 1,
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
  const { identityGroupId, ...description } = describeGroup(state, first)
  const groups = state.firstChannels[firstChannelId]?.groupIds.flatMap(
    (id) => state.groups[id] ?? [],
  )
  return {
    ...description,
    groupVoList: groups?.map(({ id, name, subChannelIds }) => ({
      groupId: id,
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
              count: group.memberUids.length,
            }
          : []
      }),
    })),
  }
}
