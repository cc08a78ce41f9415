import { afterEach, expect, test, vi } from 'vitest'
import {
  getConversationID,
  getFidByGroupId,
  getFidByTopicId,
  getGroupID,
  getSidByTopicId,
} from './im-ids'

afterEach(() => vi.unstubAllGlobals())

test.each(['pro', 'test2'])('ids of the environment %s lead to their channels and back', (name) => {
  vi.stubGlobal('hostChannel', { environment: { config: { TIM_PRE_NAME: name } } })

  const groupId = getGroupID(123)
  const topicId = getConversationID(123, '456', false)
  expect(getConversationID(123, 456)).toBe(`GROUP@TGS#_channel${name}123@TOPIC#_channel${name}456`)
  expect(getConversationID(123, 456)).toBe(`GROUP${topicId}`)
  expect([getFidByGroupId(groupId), getFidByTopicId(topicId), getSidByTopicId(topicId)]).toEqual([
    123, 123, 456,
  ])
  expect([getFidByTopicId(groupId), getSidByTopicId(groupId)]).toEqual([0, 0])
})
