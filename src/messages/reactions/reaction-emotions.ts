import { useMyReactionEmotionList } from '../../channels/me/my-user-data'
import type { ReactionEntry } from '../chat-list-message'

/** A kind of reaction, as the server offers it to the user. */
export interface ReactionEmotion {
  id: number | string
  name: string
  url?: string
  thumbUrl?: string
  showMsgType?: number | string
  canUse?: number | string
}

export const useReactionEmotions = () => useMyReactionEmotionList() as readonly ReactionEmotion[]

export const isUsable = ({ showMsgType, canUse }: ReactionEmotion) =>
  Number(showMsgType) === 1 && Number(canUse) === 1

/** What a reaction to a message looks like. Kinds that the user isn't offered have only a name. */
export function emotionOf(
  { declareEmoticonId: id, declareEmoticonContent: name = '' }: ReactionEntry,
  kinds: readonly ReactionEmotion[],
): ReactionEmotion {
  return kinds.find((kind) => Number(kind.id) === Number(id)) ?? { id, name }
}

/** From ten thousand on as "1.2万". */
export const countText = (count = 0) =>
  count < 10_000 ? String(count) : `${(count / 10_000).toFixed(1)}万`
