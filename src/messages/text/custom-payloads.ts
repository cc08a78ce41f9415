import dayjs from 'dayjs'
import { EnumBizType } from '#common/biz-types'
import { numberOf, textOf } from '../../values/foreign'
import type { ChatListMessage } from '../chat-list-message'
import { readBizData, readCustomData } from '../custom-data'

type Message = Partial<
  Pick<ChatListMessage, 'type' | 'payload' | 'cloudCustomData' | 'atUserList'>
> | null

type Payload = Record<string, unknown> | undefined

const payloadOf =
  (kind: EnumBizType) =>
  (message?: Message): Payload => {
    const { bizType, data } = readBizData({ type: message?.type, payload: message?.payload })
    return bizType === kind ? data : undefined
  }

export const getLotteryPayload = payloadOf(EnumBizType.LotteryStart)
export const getColletcionFormPayload = payloadOf(EnumBizType.CollectionForm)
export const getDriveBlackPayload = payloadOf(EnumBizType.DriveBlack)
export const getDeclarePayload = payloadOf(EnumBizType.Declare)

/** The mentions that a message's user list stands for, as its text would have them. */
export function getAtText(message?: Message): string {
  const { atUserOrder = [], atUsers = {} } = readCustomData({
    cloudCustomData: message?.cloudCustomData ?? '',
  })
  const mentions = new Map(Object.entries(atUsers).map(([name, uid]) => [uid, `@${name} `]))
  for (const { hashUid, channelNickname, nickname } of atUserOrder) {
    mentions.set(hashUid, `@${channelNickname || nickname}`)
  }
  return (message?.atUserList ?? []).map((id) => mentions.get(id) ?? '').join('')
}

/** What cards say of themselves, in lines or, with another separator, in one. */
export function describeCollectionForm(message: Message, separator: string): string | undefined {
  const form = getColletcionFormPayload(message)
  if (!form) return undefined
  const mentions = getAtText(message)
  if (!numberOf(form.lotteryId)) {
    return [textOf(form.title), textOf(form.description), mentions].join(separator)
  }
  const day = dayjs(numberOf(form.lotteryTime)).format('YYYY年MM月DD日')
  return [
    `${day}中奖名单收集`,
    `恭喜以下中奖者：${mentions}`,
    '请在截止日期前点击下方卡片，完成收货地址填写。',
  ].join(separator)
}

export function describeDriveBlack(message: Message, separator: string): string | undefined {
  if (!getDriveBlackPayload(message)) return undefined
  return separator === '\n' ? '快来上车吧~' : '我发起了王者荣耀一键上车，快来上车吧~'
}

export function describeDeclare(message: Message): string | undefined {
  const declare = getDeclarePayload(message)
  return declare && (textOf(declare.ruleDesc) || '表态认领身份组规则')
}
