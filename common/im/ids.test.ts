import { expect, test } from 'vitest'
import { createImIds } from './ids'

test.each(['pro', 'test2'])('ids of the environment %s lead to their channels and back', (name) => {
  const ids = createImIds({
    GROUP_PREFIX: `@TGS#_channel${name}`,
    TOPIC_PREFIX: `@TOPIC#_channel${name}`,
  })

  const groupId = ids.getGroupID(123)
  const topicId = ids.getTopicID(123, '456')
  expect(topicId).toBe(`@TGS#_channel${name}123@TOPIC#_channel${name}456`)
  expect(ids.getGroupIDByTopicID(topicId)).toBe(groupId)
  expect([
    ids.getFidByGroupId(groupId),
    ids.getFidByTopicId(topicId),
    ids.getSidByTopicId(topicId),
  ]).toEqual([123, 123, 456])
  expect([ids.getFidByTopicId(groupId), ids.getSidByTopicId(groupId)]).toEqual([0, 0])
})
