/*
 * Removes a first-level channel from the state, together with its members, rooms, groups and
 * identity groups. `dissolve` does it at once; `dissolveDue` does it for channels whose time has
 * come, and so has to be called again and again.
 */
import { EnumBizType } from '#common/biz-types'
import { removeSubChannel } from './channel-layout'
import type { Platform } from './hosts'
import { groupsOf } from './identity-groups'
import { endMembership } from './membership'
import type { FirstChannel } from './state'

/** Takes the channel away with all that is in it. */
export function dissolve(platform: Pick<Platform, 'chat' | 'state'>, { id }: FirstChannel): void {
  const { chat, state } = platform
  for (const uid of Object.keys(state.members[id] ?? {})) endMembership(platform, id, Number(uid))
  const rooms = Object.values(state.subChannels).filter((room) => room.firstChannelId === id)
  const roomIds = new Set(rooms.map((room) => room.id))
  // Groups of other channels that link these rooms in. They must be found before
  // `removeSubChannel` takes the ids out of every group.
  const showingThem = Object.values(state.groups)
    .filter((group) => group.firstChannelId !== id)
    .filter((group) => group.subChannelIds.some((roomId) => roomIds.has(roomId)))
  for (const room of rooms) removeSubChannel(state, room)
  for (const { firstChannelId } of showingThem) {
    chat.notify({ firstChannelId }, EnumBizType.GroupRankChange, { firstChannelId })
  }
  for (const group of groupsOf(state, id)) delete state.identityGroups[group.id]
  // The channel itself holds the list of its groups, so it goes after them.
  for (const groupId of state.firstChannels[id]?.groupIds ?? []) delete state.groups[groupId]
  delete state.firstChannels[id]
  delete state.members[id]
  delete state.introductions[id]
}

export function dissolveDue(platform: Pick<Platform, 'chat' | 'state'>): void {
  for (const channel of Object.values(platform.state.firstChannels)) {
    // Without a time, or with 0, a channel stays.
    if (channel.dissolvedAt && channel.dissolvedAt <= Date.now()) dissolve(platform, channel)
  }
}
