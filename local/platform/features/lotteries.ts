import { randomUUID } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { isDrawTime, isReady, LotteryStatus, type PrizeForm, PrizeType } from '#common/lotteries'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { everySecond } from '../every-second'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import {
  attendToLotteries,
  describeLottery,
  describePerson,
  describeWinner,
  winnersOf,
} from '../lotteries'
import { findSubChannel, mustManageSubChannel, mustView } from '../rights'
import { Downloads, readColumn } from '../sheets'
import { anyone } from '../signed-requests'
import type { State } from '../state'

const PATH = '/japi/channel/pc/channelLottery'

const Known = v.object({ secondChannelId: Id, lotteryId: Id })
const Page = v.object({ ...Known.entries, current: Id, size: Id })
const History = v.object({ secondChannelId: Id, current: Id, pageSize: Id })
const OnePrize = v.object({ prizeNo: Id })

const Upload = v.object({ file: v.instance(File) })
const Prize = v.object({
  name: v.pipe(v.string(), v.maxLength(10)),
  count: v.number(),
  prizeType: v.picklist([PrizeType.thing, PrizeType.virtual]),
  autoSend: v.number(),
  virtualCodeListStr: v.string(),
  virtualCodeExcelRid: v.string(),
})
const NewLottery = v.object({
  secondChannelId: Id,
  lotteryDesc: v.pipe(v.string(), v.maxLength(500)),
  lotteryTime: Id,
  surveyRelate: v.optional(Id, '0'),
  detailJson: v.pipe(v.string(), v.parseJson(), v.object({ prizeList: v.array(Prize) })),
})

const SHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
/** The first row of the sheet that clients offer for codes. */
const HEAD = '激活码'
/** Milliseconds that a request may have taken, which has cut its time to seconds as well. */
const ON_THE_WAY = 30_000

const downloads = new Downloads()

/** Members of a room win what its managers give away. */
export const lotteries: Feature = {
  main(host) {
    host.get<{ Params: { name: string } }>('/sheet/:name', anyone, async ({ params }, reply) => {
      const sheet = await downloads.take(params.name)
      return sheet ? reply.type(SHEET).send(sheet) : reply.callNotFound()
    })
  },

  pc(host, platform) {
    const { state } = platform
    /** Codes of prizes, by the ids of the sheets that brought them. */
    const sheets = new Map<string, { uid: number; codes: string[] }>()
    const codesOf = (
      prize: Pick<PrizeForm, 'virtualCodeExcelRid' | 'virtualCodeListStr'>,
      uid: number,
    ) => {
      const sheet = sheets.get(prize.virtualCodeExcelRid)
      if (sheet?.uid === uid) return sheet.codes
      return prize.virtualCodeListStr
        .split(/[\r\n]+/)
        .map((code) => code.trim())
        .filter(Boolean)
    }
    everySecond(host, platform, () => attendToLotteries(platform))

    host.post('/japi/channel/pc/common/upload/uploadExcel', async (request) => {
      const uid = signedInCaller(state, request)
      const { file } = checkFields(Upload, request.body)
      const originalRid = randomUUID()
      sheets.set(originalRid, {
        uid,
        codes: (await readColumn(file)).filter((code) => code !== HEAD),
      })
      return success({ originalRid })
    })

    const offer = (title: string, rows: Parameters<Downloads['add']>[1]) => {
      const name = downloads.add(title, rows)
      return success({ downloadExcelUrl: `${platform.addresses.main}/sheet/${name}` })
    }

    host.get(`${PATH}/downloadTemplate`, () => offer('codes', [[HEAD]]))

    host.post(`${PATH}/initiate`, (request) => {
      const form = checkFields(NewLottery, request.body)
      const room = findSubChannel(state, form.secondChannelId)
      const uid = mustManageSubChannel(state, request, room)
      const { prizeList } = form.detailJson
      const time = form.lotteryTime * 1000
      const isReadyAt = (now: number) => isReady({ ...form, lotteryTime: time, prizeList }, now)
      if (!isReadyAt(Date.now()) && !isReadyAt(Date.now() - ON_THE_WAY)) {
        const fault = isDrawTime(time) ? '请检查抽奖信息' : '开奖时间须大于5分钟且小于30天'
        throw new Refusal(BAD_REQUEST, fault)
      }
      const prizes = prizeList.map(({ name, count, prizeType, ...prize }) => {
        const codes = prize.autoSend ? codesOf(prize, uid) : undefined
        if (codes && codes.length !== count) {
          throw new Refusal(BAD_REQUEST, '激活码数量须与奖品数量一致')
        }
        return { name, count, prizeType, ...(codes && { codes }), winners: [] }
      })
      const id = 1 + Math.max(0, ...Object.keys(state.lotteries).map(Number))
      state.lotteries[id] = {
        id,
        subChannelId: room.id,
        uid,
        description: form.lotteryDesc,
        time,
        createdAt: Date.now(),
        status: LotteryStatus.inReview,
        wantsAddresses: form.surveyRelate === 1,
        prizes,
        joinedUids: [],
      }
      return success({ lotteryId: id })
    })

    host.get(`${PATH}/info`, (request) => {
      const { lottery, uid } = findLottery(state, request, request.query)
      return success(describeLottery(platform, lottery, uid))
    })

    host.get(`${PATH}/page`, (request) => {
      const { secondChannelId, current, pageSize } = checkFields(History, request.query)
      const uid = signedInCaller(state, request)
      mustView(state, uid, findSubChannel(state, secondChannelId))
      const found = Object.values(state.lotteries)
        .filter((lottery) => lottery.subChannelId === secondChannelId && lottery.sequence)
        .toReversed()
      return success({
        total: found.length,
        records: found
          .slice((current - 1) * pageSize, current * pageSize)
          .map((lottery) => describeLottery(platform, lottery, uid)),
      })
    })

    /** For its publisher alone. */
    const findOwn = (request: FastifyRequest) => {
      const { lottery, uid } = findLottery(state, request, request.query)
      if (lottery.uid === uid) return lottery
      throw new Refusal(NOT_ALLOWED, '只有发起人可以下载')
    }

    host.get(`${PATH}/downloadLotteryUserList`, (request) => {
      const lottery = findOwn(request)
      const rows = winnersOf(lottery).map(({ uid, prizeName, code = '' }) => {
        const { nickname, channelNickname } = describePerson(platform, uid, lottery)
        return [nickname, channelNickname, prizeName, code]
      })
      return offer('winners', [['昵称', '频道昵称', '奖品', HEAD], ...rows])
    })

    host.get(`${PATH}/downloadVirtualCodeExcel`, (request) => {
      const lottery = findOwn(request)
      const { prizeNo } = checkFields(OnePrize, request.query)
      const { codes = [], winners = [] } = lottery.prizes[prizeNo - 1] ?? {}
      const rows = codes.map((code) => {
        const winner = winners.find((each) => each.code === code)
        return [code, winner ? describePerson(platform, winner.uid, lottery).nickname : '']
      })
      return offer('codes', [[HEAD, '中奖者'], ...rows])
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
