import { isPlainObject } from 'es-toolkit'
import * as v from 'valibot'
import { LotteryStatus } from '#common/lotteries'
import { formatDay } from '../../text/times'
import { number, optional, text } from '../../values/foreign'

const Winner = v.object({
  hashUid: v.fallback(text, ''),
  headUrl: v.fallback(text, ''),
  nickname: v.fallback(text, ''),
  channelNickname: v.fallback(text, ''),
  /** The activation code, for those who may see it. */
  virtualCode: v.fallback(text, ''),
  prizeName: v.fallback(text, ''),
})

/** Records that make no sense are left out. */
const listOf = <Schema extends v.GenericSchema>(schema: Schema, most?: number) =>
  v.pipe(
    v.fallback(v.array(v.unknown()), []),
    v.transform((list) => list.slice(0, most).filter((entry) => v.is(schema, entry))),
    v.array(schema),
  )

/** No client offers as many. More would only keep the readers of a stranger's message waiting. */
const MOST_SHOWN = 100

const Prize = v.object({
  name: v.fallback(text, ''),
  count: v.fallback(text, ''),
  result: listOf(Winner),
  /** Its codes may be counted and downloaded. */
  showVirtualCode: optional(v.union([v.boolean(), number])),
  prizeOrder: v.fallback(number, 0),
  virtualCodeSendNum: v.fallback(number, 0),
  virtualCodeRemain: v.fallback(number, 0),
})

const Detail = v.object({
  prizeList: listOf(Prize, MOST_SHOWN),
  luckyUserTotal: v.fallback(number, 0),
  join: optional(v.union([v.boolean(), number])),
  hit: optional(v.union([v.boolean(), number])),
})

const Lottery = v.object({
  lotteryId: v.fallback(text, ''),
  lotteryDesc: v.fallback(text, ''),
  status: v.fallback(number, 0),
  lotteryTime: v.fallback(number, 0),
  detail: v.fallback(Detail, v.parse(Detail, {})),
})

export type Lottery = v.InferOutput<typeof Lottery>
export type LotteryPrize = v.InferOutput<typeof Prize>
export type LotteryWinner = v.InferOutput<typeof Winner>

/** A lottery from a message, which its sender has written, or from the server. */
export const readLottery = (data: unknown): Lottery =>
  v.parse(Lottery, isPlainObject(data) ? data : {})

export const readWinners = (records: unknown): LotteryWinner[] => v.parse(listOf(Winner), records)

/** So many winners stand where there is room for no more. */
export const MAX_SHOW_NUM = 3

export const winnersOf = ({ detail }: Lottery): LotteryWinner[] =>
  detail.prizeList.flatMap(({ name, result }) =>
    result.map((winner) => ({ ...winner, prizeName: name })),
  )

const { inReview, rejected, running, drawn } = LotteryStatus

export const StatusMap: Partial<Record<number, string>> = {
  [inReview]: '审核中',
  [rejected]: '未通过',
  [running]: '进行中',
  [drawn]: '已开奖',
}

/** The same where there is room for more words. */
export function describeStatus({ status, lotteryTime }: Lottery): string {
  if (!status || status === running) return `${formatDay(lotteryTime)}开奖`
  return status === rejected ? '审核未通过' : (StatusMap[status] ?? '')
}

/** What the user can still do about a lottery; nothing where it never ran. */
export function joinStateOf({
  status,
  detail: { join, hit },
}: Lottery): { text: string; isOpen: boolean } | undefined {
  if (status === running) {
    return join ? { text: '已参与，祝你中奖', isOpen: false } : { text: '参与抽奖', isOpen: true }
  }
  if (status !== drawn) return undefined
  if (!join) return { text: '来晚啦，活动已结束', isOpen: false }
  return { text: hit ? '哇！中奖啦！' : '很遗憾，本次未中奖', isOpen: false }
}
