/*
 * Sets up lotteries in three rooms, from rejected to running, along with the messages that
 * announce them. The start helper inside lotteries fills in defaults and hands the result to
 * startLottery, which writes the message and stores the lottery. The lottery learns its message's
 * sequence only later, through whenPlaced, since talk written around it affects where the message
 * ends up. Times are counted back from the community's now.
 */
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { LotteryStatus } from '#common/lotteries'
import { crowd } from '../crowd'
import type { Lottery, LotteryPrize } from '../state'
import { type Community, DAY, HOUR, MINUTE } from './community'
import { admin, lin, xia, ye } from './people'

const FIRST = 5001
const SIGN_IN_ROOM = 7100010
const CORNER = 7100015
const ROUTES = 7200002

const GREETINGS = ['签到', '今天也来了', '打卡', '路过签个到', '晚上见', '早上好']

const prize = (name: string, count: number, winners: number[] = []): LotteryPrize => ({
  name,
  count,
  prizeType: '1',
  winners: winners.map((uid) => ({ uid })),
})

/** With the message that announces it. */
function startLottery(community: Community, lottery: Lottery): void {
  const { id, uid, subChannelId, createdAt, description, time, prizes } = lottery
  // The message keeps the state of its first moment, in review, whatever status the stored lottery
  // has. Its draw time is in whole seconds, while the lottery's own is in milliseconds.
  const data = {
    lotteryId: id,
    lotteryDesc: description,
    lotteryTime: Math.floor(time / 1000),
    status: LotteryStatus.inReview,
    detail: { prizeList: prizes.map(({ name, count }) => ({ name, count })) },
  }
  const custom = { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM, msgType: '', desc: '' } as const
  const content = JSON.stringify({ bizType: EnumBizType.LotteryStart, data, actionType: '1' })
  const message = { uid, time: createdAt, elements: [{ ...custom, data: content }] }
  community.write(subChannelId, message)
  community.state.lotteries[id] = lottery
  // Asks with the very object that was written, and sets the result on the same lottery object
  // that the state holds, so neither may be replaced by a copy.
  community.whenPlaced((sequenceOf) => {
    lottery.sequence = sequenceOf(message)
  })
}

/** Lotteries in each state, the running ones with much talk since. */
export function lotteries(community: Community): void {
  const { now, state } = community
  // The spread at the end lets a caller override any default. Left alone, a lottery is by lin, was
  // reviewed after a minute and drawn half a day after its start, and was joined by its winners
  // only. Ids follow the number already stored: the first is 5001, the next 5002.
  const start = (
    subChannelId: number,
    ago: number,
    lottery: Pick<Lottery, 'description' | 'prizes'> & Partial<Lottery>,
  ) =>
    startLottery(community, {
      id: FIRST + Object.keys(state.lotteries).length,
      subChannelId,
      uid: lin,
      status: LotteryStatus.drawn,
      createdAt: now - ago,
      reviewedAt: now - ago + MINUTE,
      time: now - ago + DAY / 2,
      joinedUids: lottery.prizes.flatMap(({ winners }) => winners.map(({ uid }) => uid)),
      ...lottery,
    })
  const running = { status: LotteryStatus.running, time: now + DAY }
  /** Texts a minute apart around what was written at their start. */
  const greet = (subChannelId: number, ago: number, before: number) => {
    const texts = Array.from({ length: before + 40 }, (_, index): [number, string] => [
      index % 2 ? xia : ye,
      GREETINGS[index % GREETINGS.length] ?? '',
    ])
    community.talk(subChannelId, ago + before * MINUTE, texts.slice(0, before))
    community.talk(subChannelId, ago - MINUTE, texts.slice(before))
  }

  greet(SIGN_IN_ROOM, 5 * HOUR, 2)
  start(SIGN_IN_ROOM, 5 * HOUR, {
    ...running,
    description: '签到就能参加，抽三套桌游卡套！',
    prizes: [prize('桌游卡套', 3)],
  })

  start(CORNER, 12 * DAY, {
    description: '开张第一抽，谢谢大家来玩！',
    prizes: [prize('收纳盒', 2, [xia, ye])],
  })
  start(CORNER, 10 * DAY, {
    status: LotteryStatus.rejected,
    description: '帮忙代练的朋友看过来',
    prizes: [prize('代练一次', 1)],
  })
  // Drawn with nobody in it: no winners are given, so joinedUids comes out empty as well.
  start(CORNER, 8 * DAY, {
    description: '半夜抽奖，看看谁还醒着',
    prizes: [prize('夜宵一份', 1)],
  })
  start(CORNER, 6 * DAY, {
    description: '扩展包到货，抽四位一起开箱。\r地址请在开奖后私信我。',
    prizes: [prize('扩展包', 1, [ye]), prize('贴纸', 3, [xia, admin, lin])],
  })
  // Two codes for a single entrant, so one code is handed out and the other is left over.
  start(CORNER, 4 * DAY, {
    description: '线上桌游平台的激活码，先到先玩',
    prizes: [
      {
        ...prize('平台月卡', 2),
        prizeType: '2',
        codes: ['ZMK7-2QTA', 'ZMK7-9RWE'],
        winners: [{ uid: ye, code: 'ZMK7-2QTA' }],
      },
    ],
    joinedUids: [ye],
  })
  // Joined by two and won by one, which is why joinedUids can't be left to its default here.
  start(CORNER, 2 * DAY, {
    description: '周末聚会的茶水我请',
    prizes: [prize('奶茶', 1, [xia])],
    joinedUids: [xia, ye],
  })
  greet(CORNER, 5 * HOUR, 1)
  start(CORNER, 5 * HOUR, {
    ...running,
    description: '新桌垫两张，明天开奖',
    prizes: [prize('桌垫', 2)],
    joinedUids: [xia],
  })

  start(ROUTES, 3 * DAY, {
    uid: xia,
    description: '走完秋天路线的朋友，抽十二份明信片',
    prizes: [prize('明信片', 12, crowd(state, 12))],
  })
  community.leaveUnread(lin, { [SIGN_IN_ROOM]: 1, [CORNER]: 0 })
}
