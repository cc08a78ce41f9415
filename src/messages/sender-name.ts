import { isPlainObject } from 'es-toolkit'
import { useGetMemberInfo } from '../channels/me/membership'
import { parseJson } from '../text/json'
import type { ChatListMessage } from './chat-list-message'
import { readCustomData } from './custom-data'

type Message = Pick<ChatListMessage, 'from' | 'senderCustomInfo' | 'cloudCustomData'>

/** The sender's nickname in the channel, as the server tells it with the message. */
export function toldNicknameOf({ senderCustomInfo }: Message): string | undefined {
  const sender = parseJson(senderCustomInfo)
  const nickname = isPlainObject(sender) ? sender.channelNickname : undefined
  return typeof nickname === 'string' ? nickname : undefined
}

/** The same, or what the sender may have written himself: a name for this message alone. */
export function channelNicknameOf(message: Message): string | undefined {
  const { senderCustomInfo, recall } = readCustomData(message)
  const isOwnRevoke = recall?.recallOperatorId === message.from
  return (
    toldNicknameOf(message) ??
    senderCustomInfo?.channelNickname ??
    (isOwnRevoke ? recall?.recallOperatorGroupName : undefined)
  )
}

/** What the channel knows of the sender counts more than what his message says. */
export function useSenderName(message: ChatListMessage): string {
  const member = useGetMemberInfo(message.from)
  return (member?.channelNickname ?? channelNicknameOf(message)) || member?.nick || message.nick
}
