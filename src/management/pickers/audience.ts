import { RoleGroupType } from '#common/identity-groups'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'

export interface AudienceParams {
  title: string
  /** Those to choose from, in display order. */
  totalGroups: IdentityGroupItem[]
  /** Chosen at first; none means everybody, here and in the answer. */
  initSelects: IdentityGroupItem[]
  onConfirm: (groups: IdentityGroupItem[]) => void
}

const { GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_ROBOT } = RoleGroupType

/** Whoever has these has every right in a room. */
export const ALWAYS_INCLUDED_GROUP_TYPES: readonly RoleGroupType[] = [
  GROUP_TYPE_OWNER,
  GROUP_TYPE_ADMIN,
  GROUP_TYPE_SUB_ADMIN,
  GROUP_TYPE_ROBOT,
]

export const isSameGroup = (one: IdentityGroupItem, other: IdentityGroupItem): boolean =>
  String(one.identityGroupId ?? '') === String(other.identityGroupId ?? '')

export const withAlwaysIncluded = ({ totalGroups, initSelects }: AudienceParams) => [
  ...initSelects,
  ...totalGroups.filter(
    (group) =>
      ALWAYS_INCLUDED_GROUP_TYPES.includes(group.type) &&
      !initSelects.some((each) => isSameGroup(each, group)),
  ),
]
