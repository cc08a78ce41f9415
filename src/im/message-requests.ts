import type { Observable } from 'rxjs'
import type { LotteryForm } from '#common/lotteries'
import type { ApiEnvelope } from '#common/webapi/types'
import { replyStream } from '../services/reply-stream'
import { http } from '../webapi/http'
import { patience } from '../webapi/patience'

type Fields = Record<string, unknown>
type SheetReply = Observable<ApiEnvelope<{ downloadExcelUrl?: string }>>

/** Lotteries have carriage returns in their texts. */
export const toLotteryText = (text: string) => text.replaceAll('\n', '\r')

const LOTTERY = '/japi/channel/pc/channelLottery'

/** What is asked about single messages. A request leaves when it is called for. */
export const operationRequestServices = {
  getIdentifiableLinkDetails({
    param,
    ...channel
  }: {
    firstChannelId: number | string
    secondChannelId: number | string
    param: object
  }): Observable<ApiEnvelope<Partial<Record<string, unknown[]>>>> {
    const data = { ...channel, param: JSON.stringify(param) }
    const config = { dataType: 'json' } as const
    return replyStream(http.post('/japi/channel/pc/customMessage/async', data, config))
  },
  getIdentifiableOffsiteLinkDetails: (fields: Fields): Observable<ApiEnvelope> =>
    replyStream(http.post('/japi/channel/pc/share/getOutChain', fields, { timeout: 5000 })),
  getLotteryDetails: (fields: Fields): Observable<ApiEnvelope> =>
    replyStream(http.get(`${LOTTERY}/info`, { params: fields, options: patience })),
  joinLottery: (fields: Fields): Observable<ApiEnvelope> =>
    replyStream(http.post(`${LOTTERY}/join`, fields)),
  uploadExcelFile: (file: File): Observable<ApiEnvelope> =>
    replyStream(
      http.post(
        '/japi/channel/pc/common/upload/uploadExcel',
        { file },
        { dataType: 'form-multipart' },
      ),
    ),
  /** The user is told what came of it. `customMsg` is JSON text. */
  initiateLottery(
    firstChannelId: number,
    secondChannelId: number,
    customMsg: string,
    { lotteryDesc, lotteryTime, surveyRelate, prizeList }: LotteryForm,
  ): Observable<ApiEnvelope> {
    const fields = {
      firstChannelId,
      secondChannelId,
      lotteryDesc: toLotteryText(lotteryDesc),
      lotteryTime: Math.floor(lotteryTime / 1000),
      customMsg,
      detailJson: JSON.stringify({ prizeList }),
      surveyRelate,
    }
    const options = { showToast: true, successToast: '发布成功', errorToast: '发布失败' }
    return replyStream(http.post(`${LOTTERY}/initiate`, fields, { options }))
  },
  /** A sheet to fill with codes. */
  downloadTemplate: (): SheetReply => replyStream(http.get(`${LOTTERY}/downloadTemplate`)),
  getLotteryHistory: (
    firstChannelId: number,
    secondChannelId: number,
    current: number,
    pageSize = 5,
  ): Observable<ApiEnvelope<{ records?: unknown[] }>> => {
    const params = { firstChannelId, secondChannelId, current, pageSize }
    return replyStream(http.get(`${LOTTERY}/page`, { params, options: patience }))
  },
  downloadLotteryUserList: (secondChannelId: number, lotteryId: string): SheetReply => {
    const params = { secondChannelId, lotteryId }
    return replyStream(http.get(`${LOTTERY}/downloadLotteryUserList`, { params }))
  },
  downloadVirtualCodeExcel: (
    secondChannelId: number,
    lotteryId: string,
    prizeNo: number,
  ): SheetReply => {
    const params = { secondChannelId, lotteryId, prizeNo }
    return replyStream(http.get(`${LOTTERY}/downloadVirtualCodeExcel`, { params }))
  },
  getLotteryPrize: (
    secondChannelId: number | string,
    lotteryId: number | string,
    current = 1,
    size = 10,
  ): Observable<ApiEnvelope> => {
    const params = { secondChannelId: Number(secondChannelId), lotteryId, current, size }
    return replyStream(http.get(`${LOTTERY}/queryLotteryUserPage`, { params, options: patience }))
  },
}
