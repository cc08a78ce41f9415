export const LotteryStatus = { inReview: 1, rejected: 2, running: 3, drawn: 4 } as const

export type LotteryStatus = (typeof LotteryStatus)[keyof typeof LotteryStatus]

export const PrizeType = { thing: '1', virtual: '2' } as const

/** A prize as whoever starts the lottery describes it. */
export interface PrizeForm {
  name: string
  count: number
  prizeType: string
  /** 1 where winners get activation codes at once. */
  autoSend: number
  /** The codes, one in a line, or the id of the sheet that has them. */
  virtualCodeListStr: string
  virtualCodeExcelRid: string
}

export interface LotteryForm {
  lotteryDesc: string
  /** Milliseconds since 1970. */
  lotteryTime: number
  /** 1 where winners are asked for their addresses. */
  surveyRelate: number
  prizeList: readonly PrizeForm[]
}

const MINUTE = 60_000
const EARLIEST = 5 * MINUTE
const LATEST = 30 * 24 * 60 * MINUTE

export const MOST_PRIZES = 10

export const isDrawTime = (time: number, now = Date.now()) =>
  time >= now + EARLIEST && time <= now + LATEST

export const isPrizeCount = (count: number) =>
  Number.isInteger(count) && count >= 1 && count <= 99_999

const isPrize = (prize: PrizeForm) =>
  prize.name !== '' &&
  isPrizeCount(prize.count) &&
  (prize.prizeType === PrizeType.thing ||
    !prize.autoSend ||
    Boolean(prize.virtualCodeListStr || prize.virtualCodeExcelRid))

/** Whether only its time may still be missing. */
export const isDescribed = ({
  lotteryDesc,
  prizeList,
}: Pick<LotteryForm, 'lotteryDesc' | 'prizeList'>) =>
  lotteryDesc !== '' &&
  prizeList.length > 0 &&
  prizeList.length <= MOST_PRIZES &&
  prizeList.every(isPrize)

/** Whether a lottery can start like this. */
export const isReady = (form: Omit<LotteryForm, 'surveyRelate'>, now = Date.now()) =>
  isDescribed(form) && isDrawTime(form.lotteryTime, now)
