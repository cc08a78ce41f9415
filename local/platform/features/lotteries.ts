import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { LotteryStatus } from '#common/lotteries'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { everySecond } from '../every-second'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { attendToLotteries, describeLottery, describeWinner, winnersOf } from '../lotteries'
import { findSubChannel, mustView } from '../rights'
import type { State } from '../state'

const PATH = '/japi/channel/pc/channelLottery'

const Known = v.object({ secondChannelId: Id, lotteryId: Id })
const Page = v.object({ ...Known.entries, current: Id, size: Id })

/** Members of a room win what its managers give away. */
export const lotteries: Feature = {
  pc(host, platform) {
    const { state } = platform
    everySecond(host, platform, () => attendToLotteries(platform))

    host.get(`${PATH}/info`, (request) => {
      const { lottery, uid } = findLottery(state, request, request.query)
      return success(describeLottery(platform, lottery, uid))
    })

    host.post(`${PATH}/join`, (request) => {
      const { lottery, uid, isMember } = findLottery(state, request, request.body)
      if (!isMember) throw new Refusal(BAD_REQUEST, '加入频道后才能参与抽奖')
      if (lottery.status !== LotteryStatus.running) throw new Refusal(BAD_REQUEST, '活动已结束')
      if (lottery.joinedUids.includes(uid)) throw new Refusal(BAD_REQUEST, '你已参与该抽奖')
      lottery.joinedUids.push(uid)
      return success({ join: true })
    })

    host.get(`${PATH}/queryLotteryUserPage`, (request) => {
      const { lottery, uid } = findLottery(state, request, request.query)
      const { current, size } = checkFields(Page, request.query)
      const winners = winnersOf(lottery)
      return success({
        pages: Math.ceil(winners.length / size),
        showDownloadBtn: Number(uid === lottery.uid),
        records: winners.slice((current - 1) * size, current * size).map((winner) => ({
          ...describeWinner(platform, lottery, winner, uid),
          prizeName: winner.prizeName,
        })),
      })
    })
  },
}

/** For whoever may view its room. */
function findLottery(state: State, request: FastifyRequest, fields: unknown) {
  const { secondChannelId, lotteryId } = checkFields(Known, fields)
  const uid = signedInCaller(state, request)
  const { isMember } = mustView(state, uid, findSubChannel(state, secondChannelId))
  const lottery = state.lotteries[lotteryId]
  if (lottery?.subChannelId !== secondChannelId) throw new Refusal(BAD_REQUEST, '该抽奖不存在')
  return { lottery, uid, isMember }
}
