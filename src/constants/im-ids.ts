import { getSetting } from './settings'

/** Ids of the IM service: a first-level channel is a group there, a sub-channel a topic of it. */
const groupPrefix = () => `@TGS#_channel${getSetting('TIM_PRE_NAME')}`
const topicInfix = () => `@TOPIC#_channel${getSetting('TIM_PRE_NAME')}`

type ChannelId = number | string

export function getGroupID(fid: ChannelId): string {
  return groupPrefix() + fid
}

/** Without the prefix this is the topic's id. */
export function getConversationID(fid: ChannelId, sid: ChannelId, withPrefix = true): string {
  return `${withPrefix ? 'GROUP' : ''}${getGroupID(fid)}${topicInfix()}${sid}`
}

export function getFidByTopicId(topicId: string): number {
  const [groupId, sid] = topicId.split(topicInfix())
  return sid === undefined ? 0 : Number(groupId?.replace(groupPrefix(), ''))
}

export function getSidByTopicId(topicId: string): number {
  return Number(topicId.split(topicInfix())[1] ?? 0)
}

export function getFidByGroupId(groupId: string): number {
  return Number(groupId.split(groupPrefix())[1] ?? 0)
}
