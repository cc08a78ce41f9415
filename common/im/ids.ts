type ChannelId = number | string

interface Prefixes {
  GROUP_PREFIX: string
  TOPIC_PREFIX: string
}

/**
 * Ids of the IM service, made and taken apart: a first-level channel is a group there, a sub-channel
 * a topic whose id begins with that of its group.
 */
export function createImIds({ GROUP_PREFIX, TOPIC_PREFIX }: Prefixes) {
  const getGroupID = (fid: ChannelId) => `${GROUP_PREFIX}${fid}`
  const getGroupIDByTopicID = (topicId: string) => topicId.split(TOPIC_PREFIX)[0] ?? ''
  const getFidByGroupId = (groupId: string) => Number(groupId.split(GROUP_PREFIX)[1] ?? 0)
  return {
    getGroupID,
    getTopicID: (fid: ChannelId, sid: ChannelId) => `${getGroupID(fid)}${TOPIC_PREFIX}${sid}`,
    getGroupIDByTopicID,
    /** 0 where the id is none of a group. */
    getFidByGroupId,
    /** 0 where the id is none of a topic. */
    getFidByTopicId: (topicId: string) =>
      topicId.includes(TOPIC_PREFIX) ? getFidByGroupId(getGroupIDByTopicID(topicId)) : 0,
    /** 0 where the id is none of a topic. */
    getSidByTopicId: (topicId: string) => Number(topicId.split(TOPIC_PREFIX)[1] ?? 0),
  }
}
