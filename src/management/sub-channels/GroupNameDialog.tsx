import { useId } from 'react'
import { SubChannelGroupType } from '#common/channel-kinds'
import { newestOf } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { ChannelServices } from '../../channels/channel-services'
import { useSubChannelGroupByID } from '../../channels/rooms/groups'
import { ChannelSelect } from '../../components/ChannelSelect/ChannelSelect'
import { Dialog } from '../../components/Dialog/Dialog'
import { notify } from '../../components/ToastHost/notify'
import { useService } from '../../services/service-look-up'
import { useChanges } from '../useChanges'
import { Field } from './Field'
import styles from './fields.module.css'
import { RoomName } from './RoomName'

const { normal, archive } = SubChannelGroupType

const GROUP_TYPE_OPTIONS = [
  { value: normal, text: '普通分组' },
  { value: archive, text: '归档分组' },
]

interface GroupNameDialogProps {
  firstChannelId: number
  /** None for a new group. */
  groupId: number | undefined
  onClose: () => void
}

export function GroupNameDialog({ firstChannelId, groupId, onClose }: GroupNameDialogProps) {
  const channels = useService(ChannelServices)
  const group = useSubChannelGroupByID(groupId ?? '', firstChannelId)
  const saved = { groupName: group?.name ?? '', groupType: group?.type || normal }
  const { changes, edit } = useChanges(saved)
  const look = { ...saved, ...changes }
  const form = useId()

  async function change(groupId: number) {
    // Only the whole group can be saved, with what another manager has just changed.
    const newest = await newestOf(channelRequests.getGroups(firstChannelId))
    if (!newest) return { error: -1 }
    const listed = newest.userSecondChannelList?.find((each) => Number(each.groupId) === groupId)
    const { groupName, groupType } = { ...look, ...listed, ...changes }
    return channelRequests.editGroupName(
      { firstChannelId, groupId, groupName: groupName.trim(), groupType: groupType || normal },
      (listed?.secondChannelList ?? []).map(({ secondChannelId }) => Number(secondChannelId)),
    )
  }
  async function save() {
    const groupName = look.groupName.trim()
    if (!groupName) {
      notify('info', '请输入分组名称')
      return false
    }
    const reply =
      groupId === undefined
        ? await channelRequests.createNewGroup({ ...look, firstChannelId, groupName })
        : await change(groupId)
    // Without an answer it may have been done all the same.
    if (!reply || reply.error === 0) channels.getLv2ChannelList(firstChannelId, true)
    return reply?.error === 0
  }
  return (
    <Dialog
      open
      width={440}
      title={groupId === undefined ? '创建分组' : '修改分组'}
      okText={groupId === undefined ? '创建' : '修改'}
      cancelText="取消"
      contentNoPadding
      okForm={form}
      okIsAsync
      onOk={save}
      onClose={onClose}
    >
      <form id={form} className={styles.form} onSubmit={(event) => event.preventDefault()}>
        <Field name="分组名称">
          <RoomName
            defaultValue={look.groupName}
            onChange={(groupName) => edit({ groupName })}
            placeholder="请输入分组名称"
            autoFocus
          />
        </Field>
        <Field name="分组属性">
          <ChannelSelect
            modalName="groupType"
            placeholder="请选择分组属性"
            list={GROUP_TYPE_OPTIONS}
            value={look.groupType}
            onChange={(groupType) => edit({ groupType: groupType || normal })}
          />
        </Field>
      </form>
    </Dialog>
  )
}
