import { createImIds } from '#common/im/ids'
import { getSetting } from '../services/settings'

const name = getSetting('TIM_PRE_NAME')
const { getTopicID, ...ids } = createImIds({
  GROUP_PREFIX: `@TGS#_channel${name}`,
  TOPIC_PREFIX: `@TOPIC#_channel${name}`,
})

export const { getGroupID, getFidByGroupId, getFidByTopicId, getSidByTopicId } = ids

/** Without the prefix this is the topic's id. */
export const getConversationID = (fid: number | string, sid: number | string, withPrefix = true) =>
  `${withPrefix ? 'GROUP' : ''}${getTopicID(fid, sid)}`
