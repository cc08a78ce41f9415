/*
 * Fetches what the mention lists show: members by offset or by search, identity groups, and linked
 * rooms. Each answer passes through `ask`, which turns a bad one into an exception, so callers see
 * either data or a failure. Member records also pass through `remember`, which hands their names
 * and pictures to the shared user data before the list gets them.
 */
import type { ApiEnvelope } from '#common/webapi/types'
import { read } from '../../channels/channel-api'
import { CommonServices } from '../../channels/common-services'
import { getSingleInstance } from '../../services/service-look-up'
import { userHttp } from '../../webapi/http'
import type { Room } from '../input/send-message'

/** What an entry of the list stands for. */
export const AT_USER_TYPE = { everybody: 2, groups: 5, group: 6 } as const

export interface AtUserRecord {
  hashUid: string
  /** May hold character references, like all names here. */
  nickname: string
  channelNickname?: string
  headUrl?: string
  /** The initial under which the member stands. */
  categoryName?: string
  /**
   * One of `AT_USER_TYPE` for entries that aren't plain members. The people of a voice room have
   * none.
   */
  userType?: number
  /** Of an identity group. */
  userTypeName?: string
  userTypeColor?: string
  identityId?: string
  robotId?: number | string
  highlightWords?: string[]
}

export interface AtIdentityGroup {
  identityGroupId: string
  identityGroupName: string
  color: string
  hashUid: string
}

export interface LinkedGroup {
  groupId: number | string
  groupName: string
  secondChannelList: {
    secondChannelId: number | string
    secondChannelName: string
    type: number | string
  }[]
}

/** Where the next page of a search begins. */
export interface ScrollState {
  scrollId: string
  scrollId2: string
  scrollCount: number
}

/**
 * `At` moves its offset by the same 20; if the two differed, members would be skipped or repeated.
 */
const PAGE = 20

/** Names in messages follow what the server said last. */
function remember(records: AtUserRecord[] = []): AtUserRecord[] {
  // A missing picture or channel name is passed on as an empty string, not left out.
  const people = records.map(({ hashUid, headUrl, nickname, channelNickname = '' }) => ({
    hashUid,
    avatar: headUrl ?? '',
    nick: nickname,
    channelNickname,
  }))
  if (people.length > 0) getSingleInstance(CommonServices).updateUserProp(people)
  return records
}

/** Requests of the lists. They fail where there is no good answer. */
async function ask<Data>(request: Promise<ApiEnvelope<Data> | undefined>): Promise<Data> {
  const reply = await request
  // No reply, an error other than 0 and a reply without data all fail alike, with the server's
  // message where there is one.
  if (reply?.error !== 0 || !reply.data) throw new Error(reply?.msg)
  return reply.data
}

export async function getChannelUserList(room: Room, offset: number): Promise<AtUserRecord[]> {
  const params = { ...room, offset, size: PAGE, atAll: 1, atIdentity: 1 }
  const path = 'user/search/v2/secondChannel/at'
  return remember((await ask(read<{ records?: AtUserRecord[] }>(path, params))).records)
}

/**
 * Begins a new search; later pages pass the state from the answer before.
 */
const START: ScrollState = { scrollId: '', scrollId2: '', scrollCount: 0 }

export async function searchChannelUser(
  room: Room,
  nickname: string,
  { scrollId, scrollId2, scrollCount }: ScrollState = START,
): Promise<{ records: AtUserRecord[]; scroll: ScrollState }> {
  // Counts the request about to be sent: the first search sends 1, and the next sends 2 unless the
  // server answered with a count of its own.
  const next = { scrollId, scrollId2, scrollCount: scrollCount + 1 }
  const fields = { ...room, ...next, nickname, atIdentity: 1 }
  const answer = await ask(
    userHttp.post<Partial<ScrollState> & { records?: AtUserRecord[] }>(
      '/japi/channel/pc/user/search/v2/secondChannel',
      fields,
    ),
  )
  const { records, ...scroll } = answer
  // Whatever the server returned goes over what was sent, so a field it leaves out keeps its last
  // value and the next page can still be asked for.
  return { records: remember(records), scroll: { ...next, ...scroll } }
}

export const getAtIdentityGroupList = async ({ secondChannelId }: Room) => {
  const path = 'v3/second/atIdentityGroupList'
  const data = await ask(read<{ atIdentityList?: AtIdentityGroup[] }>(path, { secondChannelId }))
  // An answer without a list means no groups, not a failure.
  return data.atIdentityList ?? []
}

export const getGroupList = async ({ firstChannelId }: Room) => {
  const data = await ask(read<{ groupList?: LinkedGroup[] }>('group/listLink', { firstChannelId }))
  // As above, a missing list gives no rooms, and `Lk` keeps that result like any other.
  return data.groupList ?? []
}
