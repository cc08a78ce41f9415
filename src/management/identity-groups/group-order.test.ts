import { expect, test } from 'vitest'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { toMove } from './group-order'

const groups = ['1', '2', '3'].map((identityGroupId) => ({ identityGroupId }) as IdentityGroupItem)

test.each([
  ['3', '1', '312', { type: 1, preDiyGid: '0', nextDiyGid: '1' }],
  ['1', '3', '231', { type: 3, preDiyGid: '3', nextDiyGid: '0' }],
  ['1', '2', '213', { type: 2, preDiyGid: '2', nextDiyGid: '3' }],
  ['2', '2', '123', { type: 2, preDiyGid: '1', nextDiyGid: '3' }],
])('%s takes the place of %s', (from, to, expected, fields) => {
  const move = toMove(groups, from, to)
  expect(move.order.map(({ identityGroupId }) => identityGroupId).join('')).toBe(expected)
  expect(move.fields).toEqual({ currentDiyGid: from, ...fields })
})
