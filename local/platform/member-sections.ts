import { RoleGroupType } from '#common/identity-groups'
import { groupsOf, highestFirst, membersOf } from './identity-groups'
import type { IdentityGroup, State, SubChannel } from './state'

const {
  GROUP_TYPE_OWNER: owner,
  GROUP_TYPE_ADMIN: admin,
  GROUP_TYPE_NORMAL: normal,
  GROUP_TYPE_BLACK: black,
  GROUP_TYPE_ROBOT: robot,
} = RoleGroupType

/** Who may view a room, each under the highest of his identity groups; banned members under theirs. */
export function sectionsOf(state: State, { id, firstChannelId }: SubChannel) {
  const groups = groupsOf(state, firstChannelId)
  const views = ({ type, viewedSubChannelIds }: IdentityGroup) =>
    type === owner || type === admin || type === robot || viewedSubChannelIds.includes(id)
  const isForAll = groups.some((group) => group.type === normal && views(group))
  const isOfRoom = (group: IdentityGroup) =>
    group.subChannelId ? group.subChannelId === id : isForAll || views(group)
  const isHere = (uid: number) => state.robots[uid]?.subChannelIds.includes(id) ?? true

  const shown = highestFirst(groups).filter(isOfRoom)
  const listed = new Set(
    shown.filter(({ type }) => type === black).flatMap((group) => membersOf(state, group)),
  )
  return shown.map((group) => {
    const uids = membersOf(state, group).filter(isHere)
    const here = group.type === black ? uids : uids.filter((uid) => !listed.has(uid))
    for (const uid of here) listed.add(uid)
    return { group, uids: here }
  })
}
