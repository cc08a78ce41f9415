import { EnumBizType } from '#common/biz-types'
import { formatDay } from '../text/times'
import { lineOf, numberOf, textOf } from '../values/foreign'
import type { ChatListMessage } from './chat-list-message'
import { readBizData } from './custom-data'
import { channelNicknameOf } from './sender-name'

/** What a system line says, and what it leads to. */
export interface SystemHint {
  text: string
  /** Absent where a lottery was drawn. */
  bizType?: EnumBizType
  /** The message that the line is about. */
  originMessageSeq?: number
  /** Whose name the line shows. */
  hashUid?: string
  nickname?: string
  todoId?: number
  /** Shown as a message above the line. */
  payloadText?: string
}

type Message = Pick<
  ChatListMessage,
  'type' | 'payload' | 'from' | 'senderCustomInfo' | 'cloudCustomData'
>

const TODO_ACTIONS = ['', '设置了新的', '完成了', '已停止']

/** Some messages are no messages for people but lines that tell what happened. */
export function getSystemHint(message: Message): SystemHint | undefined {
  const { bizType, data } = readBizData(message)
  const nameOf = (nickname: unknown) =>
    lineOf(data.channelNickname) || channelNicknameOf(message) || lineOf(nickname)

  switch (bizType) {
    case EnumBizType.LotteryMessage:
      return {
        text: drawnLine(data, nameOf(data.nickName)),
        originMessageSeq: numberOf(data.msgSeq),
      }
    case EnumBizType.TopMessage:
      return {
        bizType,
        text: nameOf(data.nickname),
        hashUid: textOf(data.hashUid),
        originMessageSeq: numberOf(data.currentMsgSeq),
      }
    case EnumBizType.TodoReminder:
      return {
        bizType,
        text: toDoLine(data, nameOf(data.nickname)),
        originMessageSeq: numberOf(data.seqId),
        todoId: numberOf(data.todoId),
      }
    case EnumBizType.GroupNicknameRuleSetting:
      return { bizType, text: lineOf(data.hintMsg), payloadText: textOf(data.notifyMsg) }
    case EnumBizType.FreshmanWelcome:
      return {
        bizType,
        text: '来了',
        nickname: lineOf(data.channelNickname) || lineOf(data.nickname),
        hashUid: textOf(data.hashUid),
      }
    default:
      return undefined
  }
}

type Data = Record<string, unknown>

export function drawnLine({ lotteryTime, auditTime }: Data, name: string): string {
  const day = lotteryTime ? formatDay(Math.trunc(numberOf(auditTime) / 1000)) : ''
  return `${name} 于 ${day} 发起的抽奖已开奖`
}

export const toDoLine = (data: Data, name: string): string =>
  `${finishers(data) || name} ${TODO_ACTIONS[numberOf(data.todoAction)] ?? ''}`

/** Several people may have finished a to-do since the last line. */
function finishers({ todoAction, firstNickname, curRoundFinishNum }: Data): string {
  if (numberOf(todoAction) !== 2 || !firstNickname) return ''
  const count = numberOf(curRoundFinishNum)
  return lineOf(firstNickname) + (count > 1 ? `等${count}人` : '')
}
