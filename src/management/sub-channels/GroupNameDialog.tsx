import { useId, useState } from 'react'
import { SubChannelGroupType } from '#common/channel-kinds'
import { newestOf } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { ChannelServices } from '../../channels/channel-services'
import { useSubChannelGroupByID } from '../../channels/rooms/groups'
import { ChannelSelect } from '../../components/ChannelSelect/ChannelSelect'
import { Dialog } from '../../components/Dialog/Dialog'
import { notify } from '../../components/ToastHost/notify'
import { useService } from '../../services/service-look-up'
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
  // What others change meanwhile leaves alone what is being typed, and isn't undone by it.
  const [typedName, setName] = useState<string>()
  const [chosenKind, setKind] = useState<number>()
  const name = typedName ?? group?.name ?? ''
  const kind = chosenKind ?? (group?.type || normal)
  const form = useId()

  async function edit(groupId: number) {
    // Only the whole group can be saved, with what another manager has just changed.
    const newest = await newestOf(channelRequests.getGroups(firstChannelId))
    if (!newest) return { error: -1 }
    const saved = newest.userSecondChannelList?.find((each) => Number(each.groupId) === groupId)
    const rooms = saved?.secondChannelList?.map(({ secondChannelId }) => Number(secondChannelId))
    return channelRequests.editGroupName(
      {
        firstChannelId,
        groupId,
        groupName: (typedName ?? saved?.groupName ?? name).trim(),
        groupType: chosenKind ?? (saved?.groupType || kind),
      },
      rooms ?? group?.sidList ?? [],
    )
  }
  async function save() {
    const groupName = name.trim()
    if (!groupName) {
      notify('info', '请输入分组名称')
      return false
    }
    const reply =
      groupId === undefined
        ? await channelRequests.createNewGroup({ firstChannelId, groupName, groupType: kind })
        : await edit(groupId)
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
            defaultValue={name}
            onChange={(typed) => setName(typed === group?.name ? undefined : typed)}
            placeholder="请输入分组名称"
            autoFocus
          />
        </Field>
        <Field name="分组属性">
          <ChannelSelect
            modalName="groupType"
            placeholder="请选择分组属性"
            list={GROUP_TYPE_OPTIONS}
            value={kind}
            onChange={(chosen) => setKind(chosen || normal)}
          />
        </Field>
      </form>
    </Dialog>
  )
}
