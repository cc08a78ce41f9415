import type { Observable } from 'rxjs'
import type { ApiEnvelope } from '#common/webapi/types'
import { replyStream } from '../services/reply-stream'
import { http } from '../webapi/http'

type Fields = Record<string, unknown>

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
  }): Observable<ApiEnvelope> {
    const data = { ...channel, param: JSON.stringify(param) }
    const config = { dataType: 'json' } as const
    return replyStream(http.post('/japi/channel/pc/customMessage/async', data, config))
  },
  getIdentifiableOffsiteLinkDetails: (fields: Fields): Observable<ApiEnvelope> =>
    replyStream(http.post('/japi/channel/pc/share/getOutChain', fields, { timeout: 5000 })),
  getLotteryDetails: (fields: Fields): Observable<ApiEnvelope> =>
    replyStream(http.get(`${LOTTERY}/info`, { params: fields })),
  joinLottery: (fields: Fields): Observable<ApiEnvelope> =>
    replyStream(http.post(`${LOTTERY}/join`, fields)),
  getLotteryPrize: (
    secondChannelId: number | string,
    lotteryId: number | string,
    current = 1,
    size = 10,
  ): Observable<ApiEnvelope> => {
    const params = { secondChannelId: Number(secondChannelId), lotteryId, current, size }
    return replyStream(http.get(`${LOTTERY}/queryLotteryUserPage`, { params }))
  },
}
