import { RoleGroupType } from '#common/identity-groups'
import { addFixedGroups, addGroup, addSubChannelAdmins, groupsOf } from './identity-groups'
import type { State } from './state'

const xia = 30010002
const ye = 30010003

/** Every channel's own groups, and two that the board gamers made. */
export function seedIdentityGroups(state: State): void {
  for (const channel of Object.values(state.firstChannels)) addFixedGroups(state, channel)
  for (const { id, firstChannelId } of Object.values(state.subChannels)) {
    addSubChannelAdmins(state, id, firstChannelId)
  }

  const firstChannelId = 6100001
  const type = RoleGroupType.GROUP_TYPE_DIY
  const look = { firstChannelId, type, showsTag: true }
  addGroup(state, { ...look, name: '带新人', color: '#d9674a', tagName: '师傅', memberUids: [xia] })
  addGroup(state, { ...look, name: '周六常客', color: '#9b6ad9', memberUids: [xia, ye] })
  const guides = groupsOf(state, firstChannelId).find(
    ({ subChannelId }) => subChannelId === 7100003,
  )
  guides?.memberUids.push(xia)
}
