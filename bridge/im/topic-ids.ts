import { createImIds } from '#common/im/ids'
import { TYPES } from '#common/im/types'

/** A topic's id begins with that of its group. */
export function getGroupIDByTopicID(topicID: string): string {
  const { GROUP_PREFIX = '', TOPIC_PREFIX = '' } = hostChannel.environment.config
  return createImIds({ GROUP_PREFIX, TOPIC_PREFIX }).getGroupIDByTopicID(topicID)
}

export function getIDByConversationID(conversationID: string): string {
  return conversationID.replace(TYPES.CONV_GROUP, '').replace(TYPES.CONV_C2C, '')
}
