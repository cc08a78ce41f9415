import { isPlainObject } from 'es-toolkit'
import { EnumBizType } from '#common/biz-types'
import type { TrayNotice } from '#common/ipc/tray'
import { IM } from '../im/im-constants'
import type { ImMessage } from '../im/im-records'
import { GSON } from '../text/json'
import { formatDay } from '../text/times'

/** A message as the tray and notices tell of it. */
export interface TrayMessageSummary extends Pick<TrayNotice, 'text' | 'type' | 'atSubjectName'> {
  sequence: number | undefined
}

/** Who is looking: mentions count for him and his identity groups. */
export interface Reader {
  timUid: string | undefined
  /** Ids of his identity groups in the channel. */
  identityList: readonly unknown[]
}

type Fields = Record<string, unknown>

const EVERYBODY = '__kImSDK_MesssageAtALL__'
const IDENTITY_GROUP = '__kImSDK_MesssageAtCustom__I_'

const PLACEHOLDERS: Record<string, string> = {
  [IM.TYPES.MSG_FACE]: '[表情]',
  [IM.TYPES.MSG_IMAGE]: '[图片]',
  [IM.TYPES.MSG_VIDEO]: '[视频]',
  [IM.TYPES.MSG_AUDIO]: '[语音]',
  [IM.TYPES.MSG_FILE]: '[文件]',
  [IM.TYPES.MSG_LOCATION]: '[定位]',
}

/**
 * Nothing for kinds of messages that nobody is told of in words. Fails where what travels with the
 * message can't be read.
 */
export function transformMessageToTrayMessage(
  message: ImMessage,
  reader: Reader,
): TrayMessageSummary | undefined {
  const customData = JSON.parse(message.cloudCustomData || '{}')
  const { nick, payload = {}, sequence, type = '' } = message
  const plain = { type: 0, atSubjectName: '', sequence } as const
  if (type === IM.TYPES.MSG_TEXT) {
    const text = `${nick}: ${payload.text ?? ''}`
    return { ...plain, text, ...findMention(message.atUserList ?? [], customData, reader) }
  }
  const placeholder = PLACEHOLDERS[type]
  const text = placeholder
    ? `${nick}: ${placeholder}`
    : type === IM.TYPES.MSG_CUSTOM && describeCustomMessage(nick, payload.data)
  return text ? { ...plain, text } : undefined
}

function findMention(
  mentioned: readonly string[],
  customData: Fields,
  { timUid, identityList }: Reader,
): Pick<TrayMessageSummary, 'type' | 'atSubjectName'> {
  if (timUid && mentioned.includes(timUid)) return { type: 1, atSubjectName: '' }
  const groups = new Set(identityList.map((id) => IDENTITY_GROUP + id))
  const index = mentioned.findIndex((id) => groups.has(id))
  if (index >= 0) return { type: 3, atSubjectName: nameMentionedAt(index + 1, customData) }
  return { type: mentioned.includes(EVERYBODY) ? 2 : 0, atSubjectName: '' }
}

function nameMentionedAt(place: number, { atUserOrder }: Fields): string {
  const names: Fields[] = Array.isArray(atUserOrder) ? atUserOrder.filter(isPlainObject) : []
  return String(names.find(({ atIndex }) => Number(atIndex) === place)?.nickname ?? '')
}

function describeCustomMessage(nick: string, json: string | undefined): string | undefined {
  const { bizType = 0, data } = GSON.parse<{ bizType?: unknown; data?: unknown }>(json)
  const fields = isPlainObject(data) ? (data as Fields) : {}
  const text = (field: string) => String(fields[field] ?? '')
  const name = text('channelNickName') || text('nickname') || nick
  switch (Number(bizType)) {
    case EnumBizType.CollectionForm:
      return `${nick}: ${text('title')}[信息收集]`
    case EnumBizType.LotteryStart:
      return `${name}: ${text('lotteryDesc')}${text('replyDes') || '[抽奖]'}`
    case EnumBizType.LotteryMessage: {
      const moment = Math.trunc(Number(fields.auditTime) / 1000)
      return `${name} 于 ${fields.lotteryTime ? formatDay(moment) : ''} 发起的抽奖已开奖`
    }
    case EnumBizType.TodoReminder:
      return describeToDo(name, fields)
  }
}

const TODO_ACTIONS: Record<string, string> = { 1: '设置了新的', 2: '完成了', 3: '已停止' }
const DONE = 2

function describeToDo(name: string, { todoAction, firstNickname, curRoundFinishNum }: Fields) {
  const action = `${TODO_ACTIONS[String(todoAction)] ?? ''}待办`
  if (Number(todoAction) !== DONE || !firstNickname) return `${name} ${action}`
  const count = Number(curRoundFinishNum)
  return count > 1 ? `${firstNickname}等${count}人 ${action}` : `${firstNickname} ${action}`
}
