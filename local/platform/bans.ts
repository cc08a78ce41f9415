import { FORBID_VOICE_DURATIONS, FORBID_VOICE_REASONS } from '#common/bans'
import { EnumBizType } from '#common/biz-types'
import { RoleGroupType } from '#common/identity-groups'
import type { Platform } from './hosts'
import { groupsOf } from './identity-groups'
import type { State } from './state'

type Source = Pick<Platform, 'chat' | 'state'>

interface Ban {
  reason: number
  /** 0 for good. */
  seconds: number
}

export const OTHER_REASON = 6

const blackGroupOf = (state: State, firstChannelId: number) =>
  groupsOf(state, firstChannelId).find(({ type }) => type === RoleGroupType.GROUP_TYPE_BLACK)

export const isBanned = (state: State, firstChannelId: number, uid: number): boolean =>
  blackGroupOf(state, firstChannelId)?.memberUids.includes(uid) ?? false

/** While a ban lasts, its member is in the group of 小黑屋, wherever he goes meanwhile. */
export function ban(
  { chat, state }: Source,
  firstChannelId: number,
  uid: number,
  { reason, seconds }: Ban,
): void {
  endBan({ state }, firstChannelId, uid)
  blackGroupOf(state, firstChannelId)?.memberUids.push(uid)
  const channel = state.firstChannels[firstChannelId]
  if (channel && seconds > 0) {
    channel.banEnds = { ...channel.banEnds, [uid]: Date.now() + seconds * 1000 }
  }
  chat.notify({ uid }, EnumBizType.UserIdentityModified, {
    firstChannelId,
    status: 1,
    muteReason: FORBID_VOICE_REASONS.find(({ key }) => key === reason)?.label,
    muteTime: FORBID_VOICE_DURATIONS.find(({ key }) => key === seconds)?.label,
  })
}

/** Without a chat nobody is told. */
export function endBan(
  { chat, state }: Pick<Source, 'state'> & Partial<Source>,
  firstChannelId: number,
  uid: number,
): void {
  const group = blackGroupOf(state, firstChannelId)
  if (!group?.memberUids.includes(uid)) return
  group.memberUids = group.memberUids.filter((each) => each !== uid)
  delete state.firstChannels[firstChannelId]?.banEnds?.[uid]
  chat?.notify({ uid }, EnumBizType.UserIdentityModified, { firstChannelId, status: 0 })
}

export function endDueBans(source: Source): void {
  for (const { id, banEnds = {} } of Object.values(source.state.firstChannels)) {
    for (const [uid, end] of Object.entries(banEnds)) {
      if (end <= Date.now()) endBan(source, id, Number(uid))
    }
  }
}
