/** A member who gave a reaction. */
export interface ReactionUser {
  hashUid: string
  headUrl: string
  nickname: string
  channelNickname: string
  /** When he reacted, in milliseconds. */
  time: number
}
