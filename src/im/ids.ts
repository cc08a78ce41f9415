import { createImIds } from '#common/im/ids'
import { getSetting } from '../services/settings'

const { getTopicID, ...ids } = createImIds({
  GROUP_PREFIX: getSetting('GROUP_PREFIX'),
  TOPIC_PREFIX: getSetting('TOPIC_PREFIX'),
})

export const { getGroupID, getFidByGroupId, getFidByTopicId, getSidByTopicId } = ids

/** Without the prefix this is the topic's id. */
export const getConversationID = (fid: number | string, sid: number | string, withPrefix = true) =>
  `${withPrefix ? 'GROUP' : ''}${getTopicID(fid, sid)}`
