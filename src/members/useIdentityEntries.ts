import { without, xor } from 'es-toolkit'
import { useState } from 'react'
import { DIY_IDENTITY_GROUP_USER_TYPE, RoleGroupType } from '#common/identity-groups'
import { ask } from '../components/ConfirmDialog/modal-confirm'
import type { MenuEntry } from '../components/PopupMenu/MenuEntries'
import { useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { reverseEscapeChar } from '../text/entities'
import { MemberListServices } from './member-list-services'
import type { CardIdentityGroup } from './user-card-info'
import type { MenuMember } from './user-right-menu'

const {
  GROUP_TYPE_OWNER,
  GROUP_TYPE_ADMIN,
  GROUP_TYPE_SUB_ADMIN,
  GROUP_TYPE_BLACK,
  GROUP_TYPE_ROBOT,
} = RoleGroupType
const { DIY_IDENTITY_GROUP_USER_TYPE_FANS_ATTRIBUTE } = DIY_IDENTITY_GROUP_USER_TYPE

/** The identity groups of the channel, ticked where the member belongs to them. */
export function useIdentityEntries(member: MenuMember): MenuEntry[] {
  const { firstChannelId, hashUid, identitiesList, subChannelAdminList } = member
  const services = useService(MemberListServices)
  const canAppoint = useAppSelector(
    ({ permissionReducer }) => permissionReducer.lv1ChannelPermissionData.addManageMember,
  )
  const [chosen, setChosen] = useState(() => member.roles.map(String))
  const [pending, setPending] = useState<string[]>([])

  const isOpenToUser = ({ identityGroupType: type, identityGroupCreateType }: CardIdentityGroup) =>
    type !== GROUP_TYPE_OWNER &&
    type !== GROUP_TYPE_ROBOT &&
    (type !== GROUP_TYPE_ADMIN || canAppoint) &&
    identityGroupCreateType !== DIY_IDENTITY_GROUP_USER_TYPE_FANS_ATTRIBUTE

  async function toggle({ identityGroupId, identityGroupType }: CardIdentityGroup) {
    const id = String(identityGroupId)
    const isMember = chosen.includes(id)
    if (!isMember && identityGroupType === GROUP_TYPE_BLACK && !(await confirmBlackRoom())) return
    const membership = { firstChannelId, identityGroupId, memberList: [hashUid] }
    setPending((ids) => [...ids, id])
    setChosen((ids) => xor(ids, [id]))
    const hasChanged = isMember
      ? await services.removeFromGroup(membership)
      : await services.addToGroup(membership)
    if (!hasChanged) setChosen((ids) => xor(ids, [id]))
    setPending((ids) => without(ids, id))
  }

  const toEntry = (group: CardIdentityGroup, label = group.identityGroupName): MenuEntry => {
    const id = String(group.identityGroupId)
    const isChecked = chosen.includes(id)
    return {
      key: id,
      label: reverseEscapeChar(label ?? ''),
      choice: 'any',
      isChecked,
      isDisabled: pending.includes(id) || !isOpenToUser(group),
      // What asks first needs the place.
      staysOpen: isChecked || group.identityGroupType !== GROUP_TYPE_BLACK,
      onClick: () => toggle(group),
    }
  }
  return identitiesList.map((group) =>
    group.identityGroupType === GROUP_TYPE_SUB_ADMIN
      ? {
          key: 'subChannelAdmins',
          label: reverseEscapeChar(group.identityGroupName ?? ''),
          entries: subChannelAdminList.map((each) => toEntry(each, each.secondChannelName)),
        }
      : toEntry(group),
  )
}

const confirmBlackRoom = async () =>
  (await ask({
    title: '移入小黑屋',
    content: '移入小黑屋身份组，用户只能在小黑屋发言，是否仍要移入？',
  })) === 'ok'
