/*
 * Checks that `withAlwaysIncluded` adds the groups of privileged types behind the chosen ones,
 * without doubling one that is already there.
 */
import { expect, test } from 'vitest'
import { RoleGroupType } from '#common/identity-groups'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { withAlwaysIncluded } from './audience'

const { GROUP_TYPE_OWNER, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_DIY } = RoleGroupType

test('groups with every right belong to each choice, once', () => {
  const group = (identityGroupId: string | undefined, type: RoleGroupType) =>
    ({ identityGroupId, type }) as IdentityGroupItem
  const owner = group('1', GROUP_TYPE_OWNER)
  // A group without an id still has to compare as different from '1' and '3'.
  const administrators = group(undefined, GROUP_TYPE_SUB_ADMIN)
  const guests = group('3', GROUP_TYPE_DIY)
  const choose = (initSelects: IdentityGroupItem[]) =>
    withAlwaysIncluded({
      title: '',
      totalGroups: [owner, administrators, guests],
      initSelects,
      onConfirm: () => {},
    })
  expect(choose([])).toEqual([owner, administrators])
  // The owner keeps its place behind the guests, and the administrators alone are added.
  expect(choose([guests, owner])).toEqual([guests, owner, administrators])
})
