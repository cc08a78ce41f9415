import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { type Community, DAY, HOUR, MINUTE } from './community'
import { lin, xia, ye } from './people'

const GREETINGS = ['签到', '今天也来了', '打卡', '路过签个到', '晚上见', '早上好']
const RUNNING = 3

/** The messages of the lotteries that the side bar announces, with much talk since. */
export function lotteries(community: Community): void {
  const { now, state } = community
  const custom = { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM, msgType: '', desc: '' } as const
  let lotteryId = 5000

  for (const { id, extras } of Object.values(state.subChannels)) {
    const place = Number(extras?.latestLotterySeqId)
    if (!extras?.lotteryStatus || !place) continue
    const start = now - 5 * HOUR
    lotteryId += 1
    const data = {
      lotteryId,
      lotteryDesc: '签到就能参加，抽三套桌游卡套！',
      status: RUNNING,
      lotteryTime: Math.round((now + DAY) / 1000),
      detail: { prizeList: [{ name: '桌游卡套', count: 3 }], luckyUserTotal: 3 },
    }
    const talk = Array.from({ length: place + 40 }, (_, index): [number, string] => [
      index % 2 ? xia : ye,
      GREETINGS[index % GREETINGS.length] ?? '',
    ])
    community.talk(id, now - start, talk.slice(0, place - 1))
    community.write(id, {
      uid: lin,
      time: start + place * MINUTE,
      elements: [{ ...custom, data: JSON.stringify({ bizType: EnumBizType.LotteryStart, data }) }],
    })
    community.talk(id, now - start - (place + 1) * MINUTE, talk.slice(place))
  }
  community.leaveUnread(lin, { 7100010: 1, 7100015: 0 })
}
