import { uniqueId } from 'es-toolkit/compat'
import { type LotteryForm, type PrizeForm, PrizeType } from '#common/lotteries'

export const CodeWay = { typed: 1, sheet: 2 } as const

export type CodeWay = (typeof CodeWay)[keyof typeof CodeWay]

/** More codes than these come in a sheet. */
const MOST_TYPED = 100

/** A prize while it is described. */
export interface PrizeDraft extends Omit<PrizeForm, 'count'> {
  id: string
  /** As it is typed. */
  count: string
  way: CodeWay
  sheetName: string
  isUploading: boolean
}

export interface LotteryDraft extends Omit<LotteryForm, 'prizeList'> {
  prizes: readonly PrizeDraft[]
}

const NO_CODES = { virtualCodeListStr: '', virtualCodeExcelRid: '', sheetName: '' }

export const newPrize = (): PrizeDraft => ({
  id: uniqueId(),
  name: '',
  count: '1',
  prizeType: PrizeType.virtual,
  autoSend: 0,
  way: CodeWay.typed,
  isUploading: false,
  ...NO_CODES,
})

export const newLottery = (): LotteryDraft => ({
  lotteryDesc: '',
  lotteryTime: Date.now(),
  surveyRelate: 0,
  prizes: [newPrize()],
})

/** Whether its codes have to come in a sheet. */
export const needsSheet = ({ autoSend, count }: PrizeDraft) =>
  Boolean(autoSend) && Number(count) > MOST_TYPED

type Change = Partial<Pick<PrizeDraft, 'count' | 'prizeType' | 'autoSend' | 'way'>>

/** The prize after a choice, without the codes that no longer belong to it. */
export function withChoice(prize: PrizeDraft, change: Change): PrizeDraft {
  const next = { ...prize, ...change }
  if (next.prizeType === PrizeType.thing) next.autoSend = 0
  if (!next.autoSend) return { ...next, ...NO_CODES }
  if (needsSheet(next)) next.way = CodeWay.sheet
  return next.way === CodeWay.sheet
    ? { ...next, virtualCodeListStr: '' }
    : { ...next, virtualCodeExcelRid: '', sheetName: '' }
}

export const toForm = ({ prizes, lotteryDesc, ...draft }: LotteryDraft): LotteryForm => ({
  ...draft,
  lotteryDesc: lotteryDesc.trim(),
  prizeList: prizes.map(
    ({ name, count, prizeType, autoSend, virtualCodeListStr, virtualCodeExcelRid }) => ({
      name,
      orderList: [],
      count: Number(count.trim() || Number.NaN),
      prizeType,
      autoSend,
      virtualCodeListStr: virtualCodeListStr.trim(),
      virtualCodeExcelRid,
    }),
  ),
})
