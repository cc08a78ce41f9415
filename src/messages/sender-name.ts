import { isPlainObject } from 'es-toolkit'
import { parseJson } from '../text/json'
import type { ChatListMessage } from './chat-list-message'
import { readCustomData } from './custom-data'

type Message = Pick<ChatListMessage, 'from' | 'senderCustomInfo' | 'cloudCustomData'>

/** The sender's nickname in the channel, as far as the message tells it. */
export function channelNicknameOf(message: Message): string | undefined {
  const sender = parseJson(message.senderCustomInfo)
  if (isPlainObject(sender) && typeof sender.channelNickname === 'string') {
    return sender.channelNickname
  }
  const { senderCustomInfo, recall } = readCustomData(message)
  const isOwnRevoke = recall?.recallOperatorId === message.from
  return (
    senderCustomInfo?.channelNickname ?? (isOwnRevoke ? recall?.recallOperatorGroupName : undefined)
  )
}
