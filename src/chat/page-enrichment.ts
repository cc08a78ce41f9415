import { compact, isPlainObject } from 'es-toolkit'
import { EnumBizType } from '#common/biz-types'
import {
  filterCollectionData,
  filterDriveBlackData,
  filterEmojiData,
  filterLotteryData,
} from '../im/extra-data'
import type { ChatListMessage, ReactionEntry } from '../messages/chat-list-message'
import { readBizData } from '../messages/custom-data'
import { parseJson } from '../text/json'
import { textOf } from '../values/foreign'
import { withCardState } from './list/updates'

/** The messages of a page whose state the server is asked for, by their sequences. */
export const keysOf = (page: readonly ChatListMessage[]) => ({
  emoSeqList: compact(page.map(filterEmojiData)),
  lotteryList: compact(page.map(filterLotteryData)),
  collectionList: compact(page.map(filterCollectionData)),
  schemeIdList: compact(page.map(filterDriveBlackData)),
})

export type EnrichmentKeys = ReturnType<typeof keysOf>

/** The cards among them by kind, as the server is asked for their states. */
export const cardListsOf = ({
  lotteryList = [],
  collectionList = [],
  schemeIdList = [],
}: Partial<EnrichmentKeys>) => ({
  [EnumBizType.LotteryStart]: lotteryList,
  [EnumBizType.CollectionForm]: collectionList,
  [EnumBizType.DriveBlack]: schemeIdList,
})

/** Reactions by sequence, as the server answers them. */
export type ReactionReply = Record<string, { emoList?: ReactionEntry[] | null } | undefined>

export const withReactions = (page: readonly ChatListMessage[], reply: ReactionReply) =>
  page.map((message) =>
    message.sequence > 0
      ? { ...message, emojiList: reply[message.sequence]?.emoList ?? [] }
      : message,
  )

type CardState = Record<string, unknown>

/** States of cards by kind, each under a key that says nothing. */
export type CardReply = Record<string, Record<string, CardState> | undefined>

const TEAM_ENDED = 2
const TEAM_LIMITS = ['minShowGrade', 'maxShowGrade', 'minWangZheStars', 'maxWangZheStars'] as const

export function withCardStates(
  page: readonly ChatListMessage[],
  reply: CardReply,
): ChatListMessage[] {
  const messages = [...page]
  const change = (
    isMeant: (message: ChatListMessage) => boolean,
    renew: (message: ChatListMessage) => ChatListMessage,
  ) => {
    const place = messages.findIndex(isMeant)
    const message = messages[place]
    if (message) messages[place] = renew(message)
  }
  const isCard = (message: ChatListMessage, kind: EnumBizType, field: string, id: unknown) => {
    const { bizType, data } = readBizData(message)
    return bizType === kind && textOf(data[field]) === String(id)
  }

  for (const state of Object.values(reply[EnumBizType.LotteryStart] ?? {})) {
    change(
      (message) => isCard(message, EnumBizType.LotteryStart, 'lotteryId', state.lotteryId),
      (message) => withData(message, state),
    )
  }
  for (const { msgSeq, status } of Object.values(reply[EnumBizType.CollectionForm] ?? {})) {
    change(
      ({ sequence, type }) => type === 'TIMCustomElem' && sequence === Number(msgSeq),
      (message) => withCardState(message, { status }),
    )
  }
  for (const state of Object.values(reply[EnumBizType.DriveBlack] ?? {})) {
    const limits = TEAM_LIMITS.filter((field) => state[field]).map((field) => [field, state[field]])
    const teamState = state.teamState ?? TEAM_ENDED
    change(
      (message) => isCard(message, EnumBizType.DriveBlack, 'schemeId', state.schemeId),
      (message) => withCardState(message, { teamState, ...Object.fromEntries(limits) }),
    )
  }
  return messages
}

function withData(message: ChatListMessage, data: CardState): ChatListMessage {
  const content = parseJson(message.payload?.data)
  if (!isPlainObject(content)) return message
  return { ...message, payload: { ...message.payload, data: JSON.stringify({ ...content, data }) } }
}
