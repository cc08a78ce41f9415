import { defaults } from '#common/config/table'
import { createImIds } from '#common/im/ids'

export const {
  getGroupID: groupIdOf,
  getTopicID: topicIdOf,
  getSidByTopicId: subChannelOf,
  getGroupIDByTopicID: groupOfTopic,
  getFidByGroupId: firstChannelOf,
} = createImIds(defaults)

const SEQUENCE_DIGITS = 9

/** Clients look messages up by these, in decimal digits. */
export const messageIdOf = (subChannelId: number, sequence: number) =>
  `${subChannelId}${String(sequence).padStart(SEQUENCE_DIGITS, '0')}`

export const readMessageId = (id: string) => ({
  subChannelId: Number(id.slice(0, -SEQUENCE_DIGITS)),
  sequence: Number(id.slice(-SEQUENCE_DIGITS)),
})
