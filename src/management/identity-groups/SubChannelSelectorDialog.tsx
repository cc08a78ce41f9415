import { union, without } from 'es-toolkit'
import { useState } from 'react'
import { isChatType, isVoiceType, SubChannelBizType } from '#common/channel-kinds'
import { RoleGroupType, SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import { newestOf, replyOf } from '../../channels/channel-api'
import { useCurrentGroupList } from '../../channels/current-channel'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { ChildChannelServices } from '../../channels/rooms/child-channel-services'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useLoaded } from '../../channels/useLoaded'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import { Dialog } from '../../components/Dialog/Dialog'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { descaledChar } from '../../text/entities'
import type { SelectSubChannels } from '../dialog-events'
import { spokenRooms } from './IdentityGroupPermissions'
import styles from './identity-groups.module.css'

const { GROUP_TYPE_BLACK, GROUP_TYPE_NORMAL } = RoleGroupType

type SubChannelSelectorDialogProps = SelectSubChannels & {
  firstChannelId: number
  group: IdentityGroupItem
  onClose: () => void
}

export function SubChannelSelectorDialog(props: SubChannelSelectorDialogProps) {
  const { firstChannelId, group, dialogTitle, onClose } = props
  const isOfView = props.type === 'view'
  const { identityGroupId = '', type } = group
  const bus = useService(InteractServices)
  const identities = useService(IdentityServices)
  const childChannels = useService(ChildChannelServices)
  const { groupList } = useCurrentGroupList()
  const [rights] = useLoaded(() => replyOf(childChannels.getGroupList(firstChannelId)))
  const kind = isOfView ? SUB_CHANNEL_RIGHT.VIEW : SUB_CHANNEL_RIGHT.SPEAK
  const open = new Set(
    rights?.groupList
      ?.flatMap(({ secondChannelList = [] }) => secondChannelList)
      .filter(({ permissionList = [] }) =>
        permissionList.some((each) => each.type === kind && each.identityGroupList.length === 0),
      )
      .map(({ secondChannelId }) => Number(secondChannelId)),
  )
  const saved = (
    props.type === 'view' ? props.viewedSecondChannelIdList : props.voicedSecondChannelIdList
  ).map(Number)
  const [changes, setChanges] = useState<Record<number, boolean>>({})
  /** The banned speak nowhere. */
  const isSettled = type === GROUP_TYPE_BLACK && !isOfView
  const isReadOnly = type === GROUP_TYPE_NORMAL || isSettled

  async function save() {
    const ids = Object.keys(changes).map(Number)
    if (ids.length === 0) return
    // Others may have changed the list meanwhile.
    const address = { firstChannelId, identityGroupId }
    const request = { ...address, type, refresh: 1 }
    const newest = await newestOf(identities.getIdentityGroupDetail(request))
    if (!newest) return
    const list = isOfView ? newest.viewedSecondChannelIdList.map(Number) : spokenRooms(newest)
    const secondChannelIdList = union(
      without(list, ...ids),
      ids.filter((id) => changes[id]),
    )
    const rooms = { ...address, secondChannelIdList }
    const saving = await replyOf(
      isOfView
        ? identities.modifyIdentityGroupViewPermissionSubChannels(rooms)
        : identities.modifyIdentityGroupVoicePermissionSubChannels(rooms),
    )
    if (saving?.error === 0) bus.emit('DIALOG_SELECT_SUBCHANNEL_CHANGE')
  }
  return (
    <Dialog
      open
      width={280}
      title={dialogTitle}
      hasFooterLine
      showFooter={!isSettled}
      okText="保存"
      cancelText="取消"
      onOk={() => void save()}
      onClose={onClose}
    >
      {groupList.map(({ key, id, name, sidList }) => (
        <section key={key} className={styles.rooms}>
          {id !== 0 && <h4>{descaledChar(name)}</h4>}
          {sidList.map((room) => (
            <Room
              key={room}
              id={room}
              isOpen={open.has(room) && type !== GROUP_TYPE_BLACK && type !== GROUP_TYPE_NORMAL}
              isChosen={changes[room] ?? saved.includes(room)}
              isFixed={!rights || isReadOnly || open.has(room)}
              isForBanned={type === GROUP_TYPE_BLACK}
              onToggle={(isChosen) => setChanges({ ...changes, [room]: isChosen })}
            />
          ))}
        </section>
      ))}
    </Dialog>
  )
}

interface RoomProps {
  id: number
  isOpen: boolean
  isChosen: boolean
  isFixed: boolean
  isForBanned: boolean
  onToggle: (isChosen: boolean) => void
}

function Room({ id, isOpen, isChosen, isFixed, isForBanned, onToggle }: RoomProps) {
  const room = useSecondChannelInfoByID(id)
  const type = room?.secondChannelType
  if (!isChatType(type) && !isVoiceType(type)) return null
  const isBlackRoom = room?.secondChannelBizType === SubChannelBizType.black
  const name = descaledChar(room?.secondChannelName ?? '')
  return (
    <Checkbox
      label={<span data-hint={name}>{name}</span>}
      checked={(isForBanned || !isBlackRoom) && (isOpen || isChosen)}
      disabled={isFixed || isBlackRoom}
      onChange={() => onToggle(!isChosen)}
    />
  )
}
