import { type NativeIMMessage, ZVIMMessageStatus } from '#common/engines/im-records'
import { logger } from '../logger'
import { fromTopicMessage, type MessageCppBack } from './records/message-cpp-back'

/**
 * A page of a topic's history, the oldest message first, with what `place` says of where the next one
 * begins. A page that can't be had is an empty one with an error.
 */
export async function historyPage<Place extends object>(
  request: Promise<NativeIMMessage[] | undefined>,
  place: (messages: MessageCppBack[]) => Place,
) {
  try {
    const messageList = toHistory(await request)
    const isCompleted = messageList.length === 0
    return { error: 0, data: { messageList, isCompleted, ...place(messageList) } }
  } catch (error) {
    logger.error('IM history', error)
    return { error: -1, data: { messageList: [] as MessageCppBack[] } }
  }
}

function toHistory(records: NativeIMMessage[] | undefined): MessageCppBack[] {
  if (!records) throw new Error('The engine gave no messages')
  return records
    .filter(({ status }) => status !== ZVIMMessageStatus.ZVIM_MSG_STATUS_SEND_FAIL)
    .map(fromTopicMessage)
    .sort((one, other) => (one.sequence ?? 0) - (other.sequence ?? 0))
}

/** Where the next page towards newer messages begins; 0 after an empty one. */
export function nextNewer(messages: MessageCppBack[]): number {
  const last = messages.at(-1)
  return last ? (last.sequence ?? 0) + 1 : 0
}

/** Where the next page towards older messages begins; 0 where there are none. */
export function nextOlder(messages: MessageCppBack[]): number {
  return Math.max((messages[0]?.sequence ?? 0) - 1, 0)
}
