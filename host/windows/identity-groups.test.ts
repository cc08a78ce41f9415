import { expect, test } from 'vitest'
import { UserIdentityIdList } from './identity-groups'

test('the groups of a channel are replaced, and an id counts as number and as text', () => {
  const groups = new UserIdentityIdList()
  groups.setIdentityList(1, ['11', '12'])
  groups.setIdentityList(2, ['21'])
  groups.setIdentityList(1, [13 as unknown as string])
  expect(['11', '13', 13, '21', 2].map((id) => groups.isExists(id))).toEqual([
    false,
    true,
    true,
    true,
    false,
  ])
})
