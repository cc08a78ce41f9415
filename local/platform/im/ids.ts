import { defaults } from '#common/config/table'

const { GROUP_PREFIX, TOPIC_PREFIX } = defaults

/** A first-level channel is a group of the IM service, a sub-channel a topic of that group. */
export const groupIdOf = (firstChannelId: number) => `${GROUP_PREFIX}${firstChannelId}`

export const topicIdOf = (firstChannelId: number, subChannelId: number) =>
  `${groupIdOf(firstChannelId)}${TOPIC_PREFIX}${subChannelId}`

/** NaN where the id is none of a topic. */
export const subChannelOf = (topicId: string) => Number(topicId.split(TOPIC_PREFIX)[1])

export const groupOfTopic = (topicId: string) => topicId.split(TOPIC_PREFIX)[0] ?? ''

const SEQUENCE_DIGITS = 9

/** Clients look messages up by these, in decimal digits. */
export const messageIdOf = (subChannelId: number, sequence: number) =>
  `${subChannelId}${String(sequence).padStart(SEQUENCE_DIGITS, '0')}`

export const readMessageId = (id: string) => ({
  subChannelId: Number(id.slice(0, -SEQUENCE_DIGITS)),
  sequence: Number(id.slice(-SEQUENCE_DIGITS)),
})
