import { useState } from 'react'
import { RoleGroupType } from '#common/identity-groups'
import { rowsOf } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { CommonServices } from '../../channels/common-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import type { IdentityGroupDetail, MemberCandidate } from '../../channels/identity-groups/records'
import { usePages } from '../../channels/usePages'
import { Avatar } from '../../components/Avatar/Avatar'
import { Button } from '../../components/Button/Button'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Dialog } from '../../components/Dialog/Dialog'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { reverseEscapeChar } from '../../text/entities'
import { useMountedSignal } from '../../timing/useMountedSignal'
import { type Candidate, idOf } from '../pickers/candidate'
import { MemberName } from '../pickers/MemberName'
import { ModalAddUser } from '../pickers/ModalAddUser'
import styles from './identity-groups.module.css'
import { ModalAddUserByFans } from './ModalAddUserByFans'

const REST = 300

interface GroupProps {
  firstChannelId: number
  group: IdentityGroupItem
}

export function IdentityGroupMembers({
  firstChannelId,
  group,
  detail,
}: GroupProps & { detail: IdentityGroupDetail }) {
  const services = useService(IdentityServices)
  const common = useService(CommonServices)
  const bus = useService(InteractServices)
  const getSignal = useMountedSignal()
  const { identityGroupId = '', canEditMember, createType } = group
  const address = { firstChannelId, identityGroupId }
  const [search, setSearch] = useState('')
  const [isAdding, setAdding] = useState(false)
  const isByHand = createType !== 2 && group.type !== RoleGroupType.GROUP_TYPE_OWNER
  const { rows, isWhole, end, reload } = usePages<MemberCandidate>({
    search,
    async load(current, nickname) {
      if (nickname && current > 1) return []
      const found = nickname
        ? rowsOf<MemberCandidate>(services.searchUserInGroup({ ...address, nickname }))
        : rowsOf<MemberCandidate>(
            services.queryUserListInIdentityGroup({
              ...address,
              current,
              refresh: Number(current === 1),
            }),
          )
      return common.rememberMembers(await found)
    },
  })
  useInteractEvents(({ type }) => {
    if (type === 'DIALOG_ADDUSER_CHANGE') reload()
  })
  async function remove({ hashUid, nickname, channelNickname }: MemberCandidate) {
    const content = `确认要将 ${channelNickname || nickname} 移出 ${reverseEscapeChar(group.name)} 吗？`
    const question = { title: '移出权限组确认', content, okText: '确认', cancelText: '取消' }
    if ((await ask(question, getSignal())) !== 'ok') return
    const reply = await channelRequests.removeUserFromGroup({ ...address, memberList: [hashUid] })
    if (Number(reply?.error) === 0) bus.emit('DIALOG_ADDUSER_CHANGE')
  }
  return (
    <>
      <h3 className={styles.label}>身份组成员</h3>
      <div className={styles.search}>
        <ChannelNameInput
          placeholder="搜索成员"
          prefix={<Icon type="search" size={12} />}
          debounce={REST}
          onChange={(text) => setSearch(text.trim())}
        />
        {canEditMember && <Button onClick={() => setAdding(true)}>添加成员</Button>}
      </div>
      <div className={styles.members}>
        {rows.map((member) => (
          <div key={member.hashUid} className={styles.group}>
            <Avatar src={member.headUrl} size={28} />
            <MemberName {...member} />
            {canEditMember && isByHand && (
              <IconButton label="移出" onClick={() => remove(member)}>
                <Icon type="remove" size={16} />
              </IconButton>
            )}
          </div>
        ))}
        {isWhole && rows.length === 0 && (search ? '搜索不到成员' : '暂无成员')}
        {!isWhole && <div ref={end} className={styles.end} />}
      </div>
      {isAdding && isByHand && (
        <AddMembers {...{ firstChannelId, group }} onClose={() => setAdding(false)} />
      )}
      {isAdding && !isByHand && (
        <ModalAddUserByFans
          {...{ address, createType }}
          conditions={detail.fansAttributeTypes}
          onChange={() => bus.emit('DIALOG_ADDUSER_CHANGE')}
          onClose={() => setAdding(false)}
        />
      )}
    </>
  )
}

function AddMembers({ firstChannelId, group, onClose }: GroupProps & { onClose: () => void }) {
  const services = useService(IdentityServices)
  const common = useService(CommonServices)
  const bus = useService(InteractServices)
  const address = { firstChannelId, identityGroupId: group.identityGroupId ?? '' }
  const [chosen, setChosen] = useState<Candidate[]>([])
  const add = () => {
    if (chosen.length === 0) return
    services.addUserToGroup({ ...address, memberList: chosen.map(idOf) }).subscribe({
      next: ({ error }) => Number(error) === 0 && bus.emit('DIALOG_ADDUSER_CHANGE'),
      error: () => {},
    })
  }
  return (
    <Dialog
      open
      width={510}
      title="添加成员"
      hasFooterLine
      okText="确定"
      cancelText="取消"
      onOk={add}
      onClose={onClose}
    >
      <ModalAddUser
        onChange={setChosen}
        onSearch={(nickname) =>
          rowsOf(services.searchUserNotInGroup({ ...address, nickname })).then(
            common.rememberMembers,
          )
        }
        onScroll={(current) =>
          rowsOf(services.queryUserListNotInIdentityGroup({ ...address, current })).then(
            common.rememberMembers,
          )
        }
      />
    </Dialog>
  )
}
