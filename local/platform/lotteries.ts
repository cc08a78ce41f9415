import { sampleSize } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import type { Draft } from '#common/im/protocol'
import { LotteryStatus } from '#common/lotteries'
import { BAD_REQUEST, Refusal } from './envelope'
import { isSensitive } from './features/text-screening'
import type { Platform } from './hosts'
import { postLine } from './im/post-line'
import { viewUser } from './im/views'
import type { Lottery, LotteryPrize, State } from './state'

const Start = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({
    bizType: v.literal(EnumBizType.LotteryStart),
    data: v.object({ lotteryId: v.union([v.string(), v.number()]) }),
  }),
)

const UNTIL_REVIEWED = 2000
const NOBODY = 0

const seconds = (time: number) => Math.floor(time / 1000)

type Source = Pick<Platform, 'addresses' | 'chat' | 'state'>

/** As clients know somebody who has started or won one. */
export function describePerson(source: Source, uid: number, { subChannelId }: Lottery) {
  const room = source.state.subChannels[subChannelId]
  const { hashId, nickname, avatar, channelNickname } = viewUser(source, uid, room?.firstChannelId)
  return { hashUid: hashId, headUrl: avatar, nickname, channelNickname }
}

/** Codes are for their winners and for whoever gives them away. */
export const describeWinner = (
  source: Source,
  lottery: Lottery,
  { uid, code }: LotteryPrize['winners'][number],
  reader: number,
) => ({
  ...describePerson(source, uid, lottery),
  ...(code && (reader === uid || reader === lottery.uid) && { virtualCode: code }),
})

/** A lottery as this user may see it. */
export function describeLottery(source: Source, lottery: Lottery, reader = NOBODY) {
  const { id, description, time, createdAt, reviewedAt, status, sequence = 0 } = lottery
  const isOwn = reader === lottery.uid
  return {
    ...describePerson(source, lottery.uid, lottery),
    lotteryId: id,
    lotteryDesc: description,
    status,
    lotteryTime: seconds(time),
    createTime: seconds(createdAt),
    ...(reviewedAt && { auditTime: seconds(reviewedAt) }),
    msgSeq: sequence,
    detail: {
      prizeList: lottery.prizes.map((prize, index) => ({
        name: prize.name,
        count: prize.count,
        prizeType: prize.prizeType,
        prizeOrder: index + 1,
        result: prize.winners.map((winner) => describeWinner(source, lottery, winner, reader)),
        ...(isOwn && prize.codes && describeCodes(prize, prize.codes)),
      })),
      luckyUserTotal: winnersOf(lottery).length,
      ...(reader !== NOBODY && {
        join: lottery.joinedUids.includes(reader),
        hit: winnersOf(lottery).some(({ uid }) => uid === reader),
      }),
    },
  }
}

const describeCodes = ({ winners }: LotteryPrize, codes: readonly string[]) => ({
  showVirtualCode: 1,
  virtualCodeSendNum: winners.length,
  virtualCodeRemain: codes.length - winners.length,
})

export const winnersOf = ({ prizes }: Lottery) =>
  prizes.flatMap(({ name, winners }) => winners.map((winner) => ({ ...winner, prizeName: name })))

/** The lotteries of these start messages, by their sequences. */
export const describeLotteries = (
  source: Source,
  subChannelId: number,
  sequences: readonly string[],
  reader: number,
) =>
  Object.fromEntries(
    Object.values(source.state.lotteries)
      .filter((lottery) => lottery.subChannelId === subChannelId)
      .filter(({ sequence }) => sequences.includes(String(sequence)))
      .map((lottery) => [lottery.sequence, describeLottery(source, lottery, reader)]),
  )

/** The lottery that a message starts. Only whoever has registered it there can do that. */
export function findStarted(
  { lotteries }: State,
  uid: number,
  subChannelId: number,
  { elements }: Pick<Draft, 'elements'>,
): Lottery | undefined {
  const [element] = elements
  if (element?.elemType !== ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM) return undefined
  const message = v.safeParse(Start, element.data)
  if (!message.success) return undefined
  const lottery = lotteries[Number(message.output.data.lotteryId)]
  if (lottery?.uid === uid && lottery.subChannelId === subChannelId) return lottery
  throw new Refusal(BAD_REQUEST, '该抽奖不存在')
}

/** What the side bar says of a room: the latest lottery that is still open there. */
export function describeOpenLottery({ lotteries }: State, subChannelId: number) {
  const latest = Object.values(lotteries).findLast(
    (lottery) =>
      lottery.subChannelId === subChannelId &&
      lottery.status === LotteryStatus.running &&
      lottery.sequence,
  )
  return latest && { lotteryStatus: 1, latestLotterySeqId: latest.sequence }
}

/** Ends reviews, and draws what is due, also what became so while the platform was off. */
export function attendToLotteries(platform: Platform): void {
  const { chat, state } = platform
  const now = Date.now()
  for (const lottery of Object.values(state.lotteries)) {
    if (!state.subChannels[lottery.subChannelId]) continue
    const { status, sequence = 0, subChannelId } = lottery
    const announcedAt = chat.find(subChannelId, sequence)?.time ?? Number.POSITIVE_INFINITY
    if (status === LotteryStatus.inReview && announcedAt + UNTIL_REVIEWED <= now) {
      endReview(platform, lottery)
    } else if (status === LotteryStatus.running && lottery.time <= now) {
      drawLottery(platform, lottery)
    }
  }
}

function endReview(platform: Platform, lottery: Lottery): void {
  const words = [lottery.description, ...lottery.prizes.map(({ name }) => name)]
  const isClean = !words.some(isSensitive)
  lottery.status = isClean ? LotteryStatus.running : LotteryStatus.rejected
  lottery.reviewedAt = Date.now()
  tellRoom(platform, lottery, isClean ? EnumBizType.LotteryBeRun : EnumBizType.LotteryFail)
}

/** Nobody wins twice. */
export function drawLottery(platform: Platform, lottery: Lottery): void {
  const { joinedUids, prizes, uid, subChannelId } = lottery
  const places = prizes.reduce((sum, { count }) => sum + count, 0)
  const lucky = sampleSize(joinedUids, Math.min(places, joinedUids.length))
  for (const prize of prizes) {
    prize.winners = lucky
      .splice(0, prize.count)
      .map((winner, index) => ({ uid: winner, code: prize.codes?.[index] }))
  }
  lottery.status = LotteryStatus.drawn
  tellRoom(platform, lottery, EnumBizType.LotteryBeRun)
  postLine(platform, uid, {
    room: subChannelId,
    bizType: EnumBizType.LotteryMessage,
    data: {
      nickName: platform.state.accounts[uid]?.nickname,
      lotteryTime: seconds(lottery.time),
      auditTime: lottery.reviewedAt,
      msgSeq: lottery.sequence,
    },
  })
  if (lottery.wantsAddresses && winnersOf(lottery).length > 0) askForAddresses(platform, lottery)
}

const DAYS_TO_ANSWER = 7
const FORM_OPEN = 3

/** With a form, which mentions the winners. */
function askForAddresses(platform: Platform, lottery: Lottery): void {
  postLine(platform, lottery.uid, {
    room: lottery.subChannelId,
    bizType: EnumBizType.CollectionForm,
    data: {
      surveyId: `lottery-${lottery.id}`,
      lotteryId: lottery.id,
      lotteryTime: lottery.time,
      endTime: seconds(Date.now()) + DAYS_TO_ANSWER * 86_400,
      status: FORM_OPEN,
    },
    mentionedUids: winnersOf(lottery).map(({ uid }) => uid),
  })
}

function tellRoom(platform: Platform, lottery: Lottery, bizType: EnumBizType): void {
  const { subChannelId } = lottery
  const firstChannelId = platform.state.subChannels[subChannelId]?.firstChannelId
  const place = { firstChannelId, secondChannelId: subChannelId }
  platform.chat.notifyRoom(subChannelId, bizType, {
    ...place,
    ...describeLottery(platform, lottery),
  })
  platform.saveSoon()
}
