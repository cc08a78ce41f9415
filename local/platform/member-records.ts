import { ONLINE_STATUS } from '#common/online-status'
import { pictureAddress } from './features/pictures'
import type { Platform } from './hosts'
import type { State } from './state'

/** A user as a member of a first-level channel; he need not be one. */
export function describeMember(
  { addresses, state }: Pick<Platform, 'addresses' | 'state'>,
  firstChannelId: number,
  uid: number,
) {
  const account = state.accounts[uid]
  return {
    hashUid: account?.hashUid ?? '',
    nickname: account?.nickname ?? '',
    channelNickname: state.members[firstChannelId]?.[uid]?.nickname ?? '',
    headUrl: account ? pictureAddress(addresses, account.avatar) : '',
  }
}

/** By which clients tell robots from people. */
export const marksOfRobot = ({ robots }: State, uid: number) =>
  robots[uid] && { userType: 1, robotId: robots[uid].id }

const { NOT_LINE, ON_LINE, ON_VOICE, ON_LIVE } = ONLINE_STATUS

export const liveRoomOf = ({ firstChannels }: State, uid: number) =>
  Object.values(firstChannels).find(
    ({ ownerUid, liveRoom }) => ownerUid === uid && liveRoom?.isLive,
  )?.liveRoom

export function onlineStatusOf({ chat, state, voiceRooms }: Platform, uid: number) {
  if (liveRoomOf(state, uid)) return ON_LIVE
  if (voiceRooms.roomOf(uid)) return ON_VOICE
  return chat.presence.has(uid) || state.robots[uid] ? ON_LINE : NOT_LINE
}

/** As lists of members show him. */
export const describeInList = (platform: Platform, firstChannelId: number, uid: number) => ({
  ...describeMember(platform, firstChannelId, uid),
  uid,
  onlineStatus: onlineStatusOf(platform, uid),
})

/**
 * Those of them whose names have the text, each with the names that do: 0 the account's, 1 the channel's.
 * Only they are described.
 */
export function searchMembers(
  platform: Platform,
  firstChannelId: number,
  uids: readonly number[],
  text: string,
) {
  const { accounts, members } = platform.state
  return uids.flatMap((uid) => {
    const names = [accounts[uid]?.nickname, members[firstChannelId]?.[uid]?.nickname]
    const matchedQueries = [0, 1].filter((name) => (names[name] ?? '').includes(text))
    if (matchedQueries.length === 0) return []
    return [{ ...describeMember(platform, firstChannelId, uid), uid, matchedQueries }]
  })
}
