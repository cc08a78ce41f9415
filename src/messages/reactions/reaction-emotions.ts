/** A kind of reaction, as the server offers it to the user. */
export interface ReactionEmotion {
  id: number | string
  name: string
  url?: string
  thumbUrl?: string
  showMsgType?: number | string
  canUse?: number | string
}
