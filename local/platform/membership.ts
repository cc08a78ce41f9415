import { EnumBizType } from '#common/biz-types'
import { RoleGroupType } from '#common/identity-groups'
import { groupsOf } from './identity-groups'
import type { Chat } from './im/chat'
import type { State } from './state'

interface Source {
  state: State
  chat: Chat
}

export function addMember({ state, chat }: Source, firstChannelId: number, uid: number): void {
  const members = state.members[firstChannelId]
  if (!members || members[uid]) return
  members[uid] = { uid, nickname: '', joinedAt: Date.now() }
  chat.notify({ uid }, EnumBizType.insideFirstChannel, { firstChannelId, inside: 1 })
}

/** He leaves, or is removed by somebody else. */
export function endMembership(
  { state, chat }: Source,
  firstChannelId: number,
  uid: number,
  isRemoval = false,
): void {
  if (!state.members[firstChannelId]?.[uid]) return
  delete state.members[firstChannelId][uid]
  for (const group of groupsOf(state, firstChannelId)) {
    // A ban isn't over for him because he goes and comes back.
    if (group.type === RoleGroupType.GROUP_TYPE_BLACK) continue
    group.memberUids = group.memberUids.filter((member) => member !== uid)
  }
  if (isRemoval) chat.notify({ uid }, EnumBizType.UserRemoveCN, { firstChannelId })
  chat.notify({ uid }, EnumBizType.insideFirstChannel, { firstChannelId, inside: 0 })
}
