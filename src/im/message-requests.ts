import type { Observable } from 'rxjs'
import type { ApiEnvelope } from '#common/webapi/types'
import { replyStream } from '../services/reply-stream'
import { http } from '../webapi/http'

type Fields = Record<string, unknown>
type Request = (fields: Fields) => Observable<ApiEnvelope>

const REACTIONS = '/japi/channel/pc/reaction/new/declareEmoticon'
const LOTTERY = '/japi/channel/pc/channelLottery'

const post =
  (path: string): Request =>
  (fields) =>
    replyStream(http.post(path, fields))

const get =
  (path: string): Request =>
  (fields) =>
    replyStream(http.get(path, { params: fields }))

/** What people do to a single message. A request leaves when it is called for. */
export const operationRequestServices = {
  /** Adds a picture to the user's stickers. */
  colletEmoji: post('/japi/channel/pc/common/upload/uploadFace'),
  declareEmoticon: post(`${REACTIONS}/opt/add`),
  cancelDeclareEmoticon: post(`${REACTIONS}/opt/cancel`),
  reportMessage: post('/japi/channel/pc/chat/tipOff'),
  revokeMessage: post('/japi/channel/pc/chat/recall'),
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
  getEmojiSelectedList: (fields: Fields) =>
    get(`${REACTIONS}/messageSelectList`)({ ...fields, size: 20 }),
  getLotteryDetails: get(`${LOTTERY}/info`),
  joinLottery: post(`${LOTTERY}/join`),
}
