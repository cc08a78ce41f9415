import type { Platform } from './hosts'
import { endMembership } from './membership'
import type { Exclusion, FirstChannel } from './state'

export const isExcluded = ({ blacklist = [] }: FirstChannel, uid: number): boolean =>
  blacklist.some((each) => each.uid === uid)

/** Whoever is on the blacklist is no member, and can't become one. */
export function exclude(
  platform: Pick<Platform, 'chat' | 'state'>,
  channel: FirstChannel,
  exclusion: Pick<Exclusion, 'uid' | 'by' | 'source'>,
): void {
  const { uid } = exclusion
  const nickname = platform.state.members[channel.id]?.[uid]?.nickname ?? ''
  channel.blacklist = [
    { ...exclusion, nickname, time: Date.now() },
    ...(channel.blacklist ?? []).filter((each) => each.uid !== uid),
  ]
  endMembership(platform, channel.id, uid, true)
}
