import { TYPES } from '#common/im/types'

/** A topic's id begins with that of its group. */
export function getGroupIDByTopicID(topicID: string): string {
  const [groupID = ''] = topicID.split(hostChannel.environment.config.TOPIC_PREFIX ?? '')
  return groupID
}

export function getIDByConversationID(conversationID: string): string {
  return conversationID.replace(TYPES.CONV_GROUP, '').replace(TYPES.CONV_C2C, '')
}
