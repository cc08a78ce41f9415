import type { Id } from '../../channels/identity-groups/records'

/** A member, a topic or a publisher that can be chosen. */
export interface Candidate {
  /** Numbers and texts of the same digits mean the same. */
  hashUid: Id
  nickname: string
  channelNickname?: string
  headUrl?: string
  /** Where a search found its text: 0 the nickname, 1 the one in this channel. */
  matchedQueries?: number[]
}

export const idOf = ({ hashUid }: Candidate): string => String(hashUid)
