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

export const OLDER = 0
export const NEWER = 1

/** The sequence that the next page in this direction begins with; 0 where there is none. */
export function nextSequence(messages: MessageCppBack[], direction: number): number {
  const [first] = messages
  const last = messages.at(-1)
  if (direction === NEWER && last) return (last.sequence ?? 0) + 1
  if (direction === OLDER && first) return Math.max((first.sequence ?? 0) - 1, 0)
  return 0
}
