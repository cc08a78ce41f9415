import { defaultLogger } from '../log/page-log'
import type { HistoryOptions, LatestOptions } from './im-client'
import type { IMManager } from './im-manager'
import type { HoppingPage, LatestPage } from './im-records'

/** The newest messages of a conversation, or the ones before a given one. */
export async function loadLatestPage(tim: IMManager, options: LatestOptions): Promise<LatestPage> {
  const { nextReqMessageID } = options
  try {
    const im = tim.getIM(options.conversationID)
    const { error, data } = await im.safeRequest((im) => im.getMessageList(options))
    if (error) throw new Error('The client has no page')
    return { messageList: [], nextReqMessageID: undefined, isCompleted: true, ...data }
  } catch (error) {
    defaultLogger.error('No messages', options.conversationID, error)
    return { error: -1, messageList: [], nextReqMessageID, isCompleted: false }
  }
}

/** The messages from a given one on. */
export async function loadHoppingPage(
  tim: IMManager,
  options: HistoryOptions,
): Promise<HoppingPage> {
  const { conversationID, sequence: nextMessageSeq } = options
  if (!nextMessageSeq) return { messageList: [], isCompleted: true, nextMessageSeq: 0 }
  try {
    const im = tim.getIM(conversationID)
    const { error, data } = await im.safeRequest((im) => im.getMessageListHopping(options))
    if (error) throw new Error('The client has no page')
    return { messageList: [], isCompleted: true, nextMessageSeq: 0, ...data }
  } catch (error) {
    defaultLogger.error('No messages', conversationID, nextMessageSeq, error)
    return { error: -1, messageList: [], isCompleted: false, nextMessageSeq }
  }
}
