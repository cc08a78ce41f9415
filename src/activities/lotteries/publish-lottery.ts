import { EnumBizType } from '#common/biz-types'
import { type LotteryForm, LotteryStatus } from '#common/lotteries'
import { replyOf } from '../../channels/channel-api'
import { type Place, readPlace } from '../../channels/visit/place'
import { notify } from '../../components/ToastHost/notify'
import { operationRequestServices, toLotteryText } from '../../im/message-requests'
import { messageListPort } from '../../messages/message-list-port'
import { describeSender } from '../../messages/sender'
import { getStore } from '../../store/app-store'

/**
 * Registers the lottery and announces it in its room, wherever the user is by then. Gives whether it
 * was registered; the user has been told.
 */
export async function publishLottery(form: LotteryForm, room: Place): Promise<boolean> {
  const { firstChannelId, secondChannelId } = room
  const sender = describeSender(getStore().getState())
  const request = operationRequestServices.initiateLottery(
    firstChannelId,
    secondChannelId,
    JSON.stringify(sender),
    form,
  )
  const reply = await replyOf(request)
  if (!reply) notify('error', '网络繁忙')
  const { lotteryId } = Object(reply?.data)
  if (!lotteryId) return false
  announce(toStart(form, lotteryId), room, sender)
  return true
}

async function announce(data: object, room: Place, sender: ReturnType<typeof describeSender>) {
  const content = { data, bizType: EnumBizType.LotteryStart, actionType: '1' }
  const isSent = await messageListPort.sendCard({ ...room, content, sender })
  // In its own room the message says so itself, and can be sent again.
  if (!isSent && readPlace().secondChannelId !== room.secondChannelId) notify('error', '发送失败')
}

/** What everybody in the room is told: no codes. */
export const toStart = (
  { lotteryDesc, lotteryTime, prizeList }: LotteryForm,
  lotteryId: number | string,
) => ({
  lotteryTime: Math.floor(lotteryTime / 1000),
  lotteryId,
  lotteryDesc: toLotteryText(lotteryDesc),
  msgSeq: 0,
  nickName: '',
  status: LotteryStatus.inReview,
  detail: {
    prizeList: prizeList.map((prize) => ({
      ...prize,
      virtualCodeListStr: '',
      virtualCodeExcelRid: '',
    })),
  },
})
