import { EnumBizType } from '#common/biz-types'
import { GSON } from '../text/json'
import { numberOf } from '../values/foreign'

interface Message {
  type?: string | undefined
  payload?: { data?: string } | undefined
  sequence: number | undefined
}

/**
 * These pick, from the messages of a page, those whose current state the server is asked for.
 */
export const filterEmojiData = (message: Message) => message.sequence ?? null

export function filterLotteryData(message: Message): string | null {
  const lotteryId = readCustomData(message, EnumBizType.LotteryStart)?.lotteryId
  return numberOf(lotteryId) > 0 && message.sequence ? String(message.sequence) : null
}

export const filterCollectionData = (message: Message) =>
  readCustomData(message, EnumBizType.CollectionForm)?.surveyId ? (message.sequence ?? null) : null

export const filterDriveBlackData = (message: Message) =>
  readCustomData(message, EnumBizType.DriveBlack)?.schemeId ? (message.sequence ?? null) : null

function readCustomData(
  { type, payload }: Message,
  kind: EnumBizType,
): Record<string, unknown> | undefined {
  if (type !== 'TIMCustomElem') return undefined
  const { bizType, data } = GSON.parse<{ bizType?: number; data?: Record<string, unknown> }>(
    payload?.data,
  )
  return bizType === kind ? data : undefined
}
