import { expect, test } from 'vitest'
import { toGroup } from './group'

test("a group holds nothing that the page's store can't", () => {
  const selfInfo = { role: 1, readedSequence: 7n } as never
  const lastMessage = { elements: [{ size: 2n }] }
  const group = toGroup({ memberCount: 3n, isSupportTopic: 1, selfInfo, lastMessage })
  expect(JSON.parse(JSON.stringify(group))).toMatchObject({
    memberCount: 3,
    isSupportTopic: true,
    selfInfo: { role: 1, readedSequence: 7, userID: '' },
    lastMessage: { elements: [{ size: 2 }] },
    groupCustomField: [],
  })
})
