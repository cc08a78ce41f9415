import { useState } from 'react'
import { ChannelType } from '#common/channel-kinds'
import {
  DIY_IDENTITY_GROUP_DEFAULT_NAME,
  DIY_IDENTITY_GROUP_USER_TYPE,
} from '#common/identity-groups'
import { read, replyOf } from '../../channels/channel-api'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { useMyChannelStaticConfig } from '../../channels/me/my-user-data'
import { useLoaded } from '../../channels/useLoaded'
import { Icon } from '../../components/Icon/Icon'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { useLockFn } from '../../timing/useLockFn'
import { channelManageSlice, useChannelManageStore } from '../channel-management'
import { PageTitle } from '../PageTitle'
import { isSameGroup } from '../pickers/audience'
import { useDeleteGroup } from './delete-group'
import { IdentityGroupEditor } from './IdentityGroupEditor'
import { IdentityGroupTable } from './IdentityGroupTable'
import styles from './identity-groups.module.css'

const { updateCurrentIdentityGroup, updateEditorModel } = channelManageSlice.actions
const { DIY_IDENTITY_GROUP_USER_TYPE_NORMAL: byHand, DIY_IDENTITY_GROUP_USER_TYPE_FANS_ATTRIBUTE } =
  DIY_IDENTITY_GROUP_USER_TYPE
const byFans = DIY_IDENTITY_GROUP_USER_TYPE_FANS_ATTRIBUTE
const noColors: string[] = []

const kinds = [
  {
    kind: byHand,
    icon: 'create-group',
    title: '常规创建',
    text: '可单个添加成员，支持根据成员昵称搜索',
  },
  { kind: byFans, icon: 'fans', title: '按粉丝属性创建', text: '根据粉丝属性划定身份组条件' },
] as const

/** The identity groups of a channel: their order, and one of them in the editor. */
export function UserPermissionPage({ firstChannelId }: { firstChannelId: number }) {
  const services = useService(IdentityServices)
  const { type } = useFirstChannelInfoByID(firstChannelId)
  const colors = useMyChannelStaticConfig('identityColorList', noColors)
  const mayCreate = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.moreManage,
  )
  const [groups, reload] = useLoaded(() =>
    read<IdentityGroupItem[]>('v3/identityGroup/manage', { firstChannelId, refresh: 1 }),
  )
  const dispatch = useAppDispatch()
  const current = useChannelManageStore('currentIdentityGroup')
  const [isEditing, setEditing] = useState(false)
  const [creating, setCreating] = useState(0)
  const opened = isEditing && groups?.find((group) => current && isSameGroup(group, current))
  const hasFans = type === ChannelType.up || type === ChannelType.diamond

  function open(group: IdentityGroupItem, model: 'view' | 'edit') {
    dispatch(updateCurrentIdentityGroup(group))
    dispatch(updateEditorModel(model))
    setEditing(true)
  }
  function goBack() {
    setEditing(false)
    reload()
  }
  const remove = useDeleteGroup(firstChannelId, {
    onStart: (group) => opened && isSameGroup(group, opened) && goBack(),
    onDone: reload,
  })
  const create = useLockFn(async (kind: number) => {
    if (!mayCreate || (kind === byFans && !hasFans)) return
    setCreating(kind)
    const color = colors.at(-1)
    const group = {
      firstChannelId,
      name: DIY_IDENTITY_GROUP_DEFAULT_NAME,
      type: kind,
      showTagName: 0,
      ...(color && { color }),
    }
    const reply = await replyOf(services.createIdentityGroup(group))
    if (reply?.error === 0) {
      const made = (await reload())?.find((each) => each.identityGroupId === String(reply?.data))
      if (made) open(made, 'edit')
    } else notify('info', reply?.msg || '网络繁忙')
    setCreating(0)
  })
  useInteractEvents(({ type, data }) => {
    if (type === 'DIALOG_ADDUSER_CHANGE') reload()
    if (type !== 'CLICK_CREATE_IDENTITY_GROUP') return
    create(data === 'CREATE_IDENTITY_GROUP_FANS' ? byFans : byHand)
  })

  if (groups && opened) {
    return (
      <IdentityGroupEditor
        firstChannelId={firstChannelId}
        group={opened}
        groups={groups}
        hasFans={hasFans}
        onDelete={remove}
        onChange={reload}
        onBack={goBack}
      />
    )
  }
  return (
    <>
      <PageTitle>身份组与权限</PageTitle>
      <h3 className={styles.label}>创建身份组</h3>
      <div className={styles.kinds}>
        {kinds
          .filter(({ kind }) => kind === byHand || hasFans)
          .map(({ kind, icon, title, text }) => (
            <Spin key={kind} show={creating === kind}>
              <button
                type="button"
                className={styles.kind}
                disabled={!mayCreate}
                onClick={() => create(kind)}
              >
                <Icon type={icon} size={28} />
                <span>
                  {title}
                  <small>{text}</small>
                </span>
                <Icon type="enter" size={16} />
              </button>
            </Spin>
          ))}
      </div>
      <h3 className={styles.label}>已有身份组</h3>
      {groups ? (
        <IdentityGroupTable
          firstChannelId={firstChannelId}
          groups={groups}
          onOpen={open}
          onDelete={remove}
          onChange={reload}
        />
      ) : (
        <Spin show hasBlack={false} />
      )}
    </>
  )
}
