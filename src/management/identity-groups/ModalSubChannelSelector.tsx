import { union, without } from 'es-toolkit'
import { useState } from 'react'
import { firstValueFrom } from 'rxjs'
import { isChatType, isVoiceType, SubChannelBizType } from '#common/channel-kinds'
import { RoleGroupType, SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import { change } from '../../channels/channel-api'
import { useCurrentGroupList } from '../../channels/current-channel'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import type { IdentityGroupDetail } from '../../channels/identity-groups/records'
import { ChildChannelServices } from '../../channels/rooms/child-channel-services'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useLoaded } from '../../channels/useLoaded'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import { Dialog } from '../../components/Dialog/Dialog'
import { useService } from '../../services/service-look-up'
import { descaledChar } from '../../text/entities'
import styles from './identity-groups.module.css'

const { GROUP_TYPE_BLACK, GROUP_TYPE_NORMAL } = RoleGroupType

export type RoomRight = 'view' | 'voice'

export const roomsWith = (right: RoomRight, detail: IdentityGroupDetail): number[] =>
  right === 'view'
    ? detail.viewedSecondChannelIdList.map(Number)
    : union(
        detail.voicedSecondChannelIdList.map(Number),
        detail.audioSecondChannelIdList.map(Number),
      )

interface ModalSubChannelSelectorProps {
  firstChannelId: number
  group: IdentityGroupItem
  right: RoomRight
  title: string
  detail: IdentityGroupDetail
  onChange: () => void
  onClose: () => void
}

/** The rooms that a group may view, or where it may speak. */
export function ModalSubChannelSelector(props: ModalSubChannelSelectorProps) {
  const { firstChannelId, group, right, title, detail, onChange, onClose } = props
  const { identityGroupId = '', type } = group
  const identities = useService(IdentityServices)
  const childChannels = useService(ChildChannelServices)
  const { groupList } = useCurrentGroupList()
  const [rights] = useLoaded(() =>
    firstValueFrom(childChannels.getGroupList(firstChannelId)).catch(() => undefined),
  )
  const kind = right === 'view' ? SUB_CHANNEL_RIGHT.VIEW : SUB_CHANNEL_RIGHT.SPEAK
  const open = new Set(
    rights?.groupList
      ?.flatMap(({ secondChannelList = [] }) => secondChannelList)
      .filter(({ permissionList = [] }) =>
        permissionList.some((each) => each.type === kind && each.identityGroupList.length === 0),
      )
      .map(({ secondChannelId }) => Number(secondChannelId)),
  )
  const saved = roomsWith(right, detail)
  const [changes, setChanges] = useState<Record<number, boolean>>({})
  const isReadOnly = type === GROUP_TYPE_NORMAL || (type === GROUP_TYPE_BLACK && right === 'voice')

  async function save() {
    const ids = Object.keys(changes).map(Number)
    if (ids.length === 0) return
    // Others may have changed the list meanwhile.
    const address = { firstChannelId, identityGroupId }
    const newest = await firstValueFrom(
      identities.getIdentityGroupDetail({ ...address, type, refresh: 1 }),
    ).catch(() => undefined)
    const list = roomsWith(right, newest?.data ?? detail)
    const chosen = union(
      without(list, ...ids),
      ids.filter((id) => changes[id]),
    )
    const field = right === 'view' ? 'viewedSecondChannelIdList' : 'voicedSecondChannelIdList'
    const fields = { ...address, [field]: JSON.stringify(chosen) }
    const reply = await change(`identityGroup/edit/${right}`, fields, `修改身份组${title}`)
    if (Number(reply?.error) === 0) onChange()
  }
  return (
    <Dialog
      open
      width={280}
      title={title}
      hasFooterLine
      showFooter={!(type === GROUP_TYPE_BLACK && right === 'voice')}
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
  return (
    <div>
      <Checkbox
        label={descaledChar(room?.secondChannelName ?? '')}
        checked={(isForBanned || !isBlackRoom) && (isOpen || isChosen)}
        disabled={isFixed || isBlackRoom}
        onChange={() => onToggle(!isChosen)}
      />
    </div>
  )
}
