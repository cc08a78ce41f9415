import { pictureAddress } from './features/pictures'
import type { Platform } from './hosts'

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

type Described = ReturnType<typeof describeMember>

/** Those whose names have the text, each with the names that do: 0 the account's, 1 the channel's. */
export const searchMembers = (members: Described[], text: string) =>
  members.flatMap((member) => {
    const names = [member.nickname, member.channelNickname]
    const matchedQueries = [0, 1].filter((name) => names[name]?.includes(text))
    return matchedQueries.length > 0 ? [{ ...member, matchedQueries }] : []
  })
