import { useState } from 'react'
import { newestOf, rowsOf } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { CommonServices } from '../../channels/common-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import type { MemberCandidate } from '../../channels/identity-groups/records'
import { usePages } from '../../channels/usePages'
import { Avatar } from '../../components/Avatar/Avatar'
import { Button } from '../../components/Button/Button'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spin } from '../../components/Spin/Spin'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { useAppDispatch } from '../../store/app-hooks'
import { reverseEscapeChar } from '../../text/entities'
import { useLockFn } from '../../timing/useLockFn'
import { useMountedSignal } from '../../timing/useMountedSignal'
import {
  channelManageSlice,
  useChannelManageStore,
  useIdentityGroupCreateKind,
} from '../channel-management'
import { MemberName } from '../pickers/MemberName'
import styles from './identity-groups.module.css'

const REST = 300

interface IdentityGroupMembersProps {
  firstChannelId: number
  group: IdentityGroupItem
}

export function IdentityGroupMembers(props: IdentityGroupMembersProps) {
  const { firstChannelId, group } = props
  const services = useService(IdentityServices)
  const common = useService(CommonServices)
  const bus = useService(InteractServices)
  const dispatch = useAppDispatch()
  const getSignal = useMountedSignal()
  const { identityGroupId = '' } = group
  const address = { firstChannelId, identityGroupId }
  const isEditable = useChannelManageStore('editorModel') === 'edit' && group.canEditMember
  const isByHand = useIdentityGroupCreateKind() === 'normal'
  const [search, setSearch] = useState('')
  const { rows, isWhole, isLoading, end, reload } = usePages<MemberCandidate>({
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
  const add = useLockFn(async () => {
    if (isByHand) {
      bus.emit('SHOW_DIALOG', 'DIALOG_ADD_USER')
      return
    }
    // Another manager may have changed the conditions, which are saved together.
    const request = { ...address, type: group.type, refresh: 1 }
    const newest = await newestOf(services.getIdentityGroupDetail(request))
    if (!newest || getSignal().aborted) return
    dispatch(channelManageSlice.actions.updateFansAttributeTypes(newest.fansAttributeTypes))
    bus.emit('SHOW_DIALOG', 'DIALOG_ADD_USER_BY_TYPE')
  })
  async function remove({ hashUid, nickname, channelNickname }: MemberCandidate) {
    const content = `确认要将 ${channelNickname || nickname} 移出 ${reverseEscapeChar(group.name)} 吗？`
    const question = { title: '移出权限组确认', content, okText: '确认', cancelText: '取消' }
    if ((await ask(question, getSignal())) !== 'ok') return
    const reply = await channelRequests.removeUserFromGroup({ ...address, memberList: [hashUid] })
    if (reply?.error === 0) bus.emit('DIALOG_ADDUSER_CHANGE')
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
        {isEditable && <Button onClick={add}>添加成员</Button>}
      </div>
      <Spin show={isLoading} hasBlack={false} containerClassName={styles.members}>
        <div className={styles.scroller}>
          {rows.map((member) => (
            <div key={member.hashUid} className={styles.group}>
              <Avatar src={member.headUrl} size={28} />
              <MemberName {...member} />
              {isEditable && isByHand && (
                <IconButton label="移出" onClick={() => remove(member)}>
                  <Icon type="remove" size={16} />
                </IconButton>
              )}
            </div>
          ))}
          {isWhole && rows.length === 0 && (
            <p className={styles.none}>{search ? '搜索不到成员' : '暂无成员'}</p>
          )}
          {!isWhole && <div ref={end} className={styles.end} />}
        </div>
      </Spin>
    </>
  )
}
