import type { ReactionEntry } from '../chat-list-message'

export interface OwnReaction extends Pick<ReactionEntry, 'declareEmoticonId'> {
  declareEmoticonContent: string
  isGiven: boolean
  /** The message's reactions when the user chose. */
  before: readonly ReactionEntry[] | undefined
  /** The server had it so already. */
  isOld: boolean
}

/**
 * What the server's answer to the user changes. Everybody hears the new counts, the user as well: if
 * others are known by now, or are still to come, they are right without him.
 */
export function withOwnReaction(
  now: ReactionEntry[] | undefined,
  { declareEmoticonId, declareEmoticonContent, isGiven, before, isOld }: OwnReaction,
): ReactionEntry[] {
  const list = now ?? []
  const place = findReaction(list, declareEmoticonId)
  const entry = list[place]
  const hasClick = Number(isGiven)
  if (!entry) {
    return isGiven
      ? [...list, { declareEmoticonId, declareEmoticonContent, count: 1, hasClick }]
      : list
  }
  const isCounted = isOld || now !== before
  const count = Number(entry.count ?? 0) + (isCounted ? 0 : isGiven ? 1 : -1)
  return count > 0 ? list.with(place, { ...entry, count, hasClick }) : list.toSpliced(place, 1)
}

/** Ids come as numbers and as texts. */
export const findReaction = (list: readonly ReactionEntry[], id: number | string | undefined) =>
  list.findIndex(({ declareEmoticonId }) => Number(declareEmoticonId) === Number(id))

const MOST_OWN = 10
const MOST_KINDS = 20

/** Why the user can't add this reaction, without asking the server. */
export function refusalOf(list: readonly ReactionEntry[], id: number | string): string | undefined {
  const entry = list[findReaction(list, id)]
  if (Number(entry?.hasClick)) return '已有该表态，请勿重复表态'
  if (list.filter(({ hasClick }) => Number(hasClick)).length >= MOST_OWN) {
    return '你的表态数量已达上限'
  }
  return !entry && list.length >= MOST_KINDS ? '表态数量已达上限，无法添加新表态' : undefined
}
