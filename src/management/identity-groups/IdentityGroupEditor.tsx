import { isEqual, uniq } from 'es-toolkit'
import { RoleGroupType } from '#common/identity-groups'
import { newestOf, replyOf } from '../../channels/channel-api'
import { ChannelServices } from '../../channels/channel-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import type { IdentityGroupDetail } from '../../channels/identity-groups/records'
import { useMyChannelStaticConfig } from '../../channels/me/my-user-data'
import { useLoaded } from '../../channels/useLoaded'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { Icon } from '../../components/Icon/Icon'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { reverseEscapeChar } from '../../text/entities'
import { useLockFn } from '../../timing/useLockFn'
import { answerIn } from '../../webapi/replies'
import { useChannelManageStore } from '../channel-management'
import { PageTitle } from '../PageTitle'
import { useChanges } from '../useChanges'
import { IdentityGroupCommonSettings, MentionSwitch } from './IdentityGroupCommonSettings'
import { IdentityGroupMembers } from './IdentityGroupMembers'
import { IdentityGroupPermissions } from './IdentityGroupPermissions'
import { IdentityGroupSideList } from './IdentityGroupSideList'
import styles from './identity-groups.module.css'
import { SubChannelAdminStats } from './SubChannelAdminStats'
import { UserGroupMenu } from './UserGroupMenu'

const noColors: string[] = []

interface GroupProps {
  firstChannelId: number
  group: IdentityGroupItem
  /** The list of groups may show what was changed. */
  onChange: () => Promise<unknown>
}

interface IdentityGroupEditorProps extends GroupProps {
  groups: readonly IdentityGroupItem[]
  /** Whether the channel has fans, who could make up a group. */
  hasFans: boolean
  onDelete: (group: IdentityGroupItem) => void
  onBack: () => void
}

/** One identity group, beside the list of all. */
export function IdentityGroupEditor(props: IdentityGroupEditorProps) {
  const { groups, hasFans, onDelete, onBack, ...pane } = props
  const model = useChannelManageStore('editorModel')
  const mayCreate = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.moreCreateGroup,
  )
  return (
    <div className={styles.editor}>
      <nav aria-label="身份组" className={styles.side}>
        <div className={styles.back}>
          <button type="button" className={styles.row} onClick={onBack}>
            <Icon type="back" size={16} />
            返回
          </button>
          {model === 'edit' && mayCreate && <UserGroupMenu hasFans={hasFans} />}
        </div>
        <IdentityGroupSideList groups={groups} current={pane.group} onDelete={onDelete} />
      </nav>
      <div key={pane.group.identityGroupId} className={styles.pane}>
        <GroupPane {...pane} />
      </div>
    </div>
  )
}

function GroupPane({ firstChannelId, group, onChange }: GroupProps) {
  const services = useService(IdentityServices)
  const { identityGroupId = '', type } = group
  const address = { firstChannelId, identityGroupId }
  const [detail, reload] = useLoaded(async () => {
    const reply = await replyOf(services.getIdentityGroupDetail({ ...address, type, refresh: 1 }))
    // Another manager may have deleted it: without the group there is no editor.
    if (answerIn(reply)?.error) onChange()
    return reply
  })
  useInteractEvents(({ type }) => {
    if (type === 'DIALOG_ADDUSER_CHANGE' || type === 'DIALOG_SELECT_SUBCHANNEL_CHANGE') reload()
  })
  if (!detail) return <Spin show hasBlack={false} emptyClassName={styles.waiting} />
  const isOfRooms = type === RoleGroupType.GROUP_TYPE_SUB_ADMIN
  return (
    <>
      <GroupLook
        {...{ firstChannelId, group, detail }}
        onChange={() => {
          onChange()
          return reload()
        }}
      />
      {!isOfRooms && <IdentityGroupCommonSettings address={address} detail={detail} />}
      {detail.enableIdentityOnlyManageAt === 1 && (
        <div className={styles.mention}>
          <MentionSwitch address={address} detail={detail} type={type} />
        </div>
      )}
      {isOfRooms ? (
        <SubChannelAdminStats {...detail} />
      ) : (
        <IdentityGroupMembers firstChannelId={firstChannelId} group={group} />
      )}
      <IdentityGroupPermissions type={type} detail={detail} />
    </>
  )
}

/** Name and colour, which are saved together. */
function GroupLook({
  firstChannelId,
  group,
  detail,
  onChange,
}: GroupProps & { detail: IdentityGroupDetail }) {
  const services = useService(IdentityServices)
  const channelServices = useService(ChannelServices)
  const isEditing = useChannelManageStore('editorModel') === 'edit'
  const { identityGroupId = '', type, canEditColor } = group
  const saved = toLook(detail)
  const { changes, edit, reset, settle } = useChanges(saved)
  const look = { ...saved, ...changes }

  const save = useLockFn(async () => {
    if (!look.name.trim()) {
      notify('info', '请输入身份组名称')
      return
    }
    const address = { firstChannelId, identityGroupId }
    // Only both can be saved, with what another manager has made of the other one.
    const newest = await newestOf(services.getIdentityGroupDetail({ ...address, type, refresh: 1 }))
    if (!newest) return
    const changed = { ...address, ...toLook(newest), ...changes }
    const reply = await replyOf(services.modifyIdentityGroupBaseInfo(changed))
    const isSaved = reply?.error === 0
    if (isSaved) notify('success', '修改身份组信息成功')
    else notify('info', reply?.msg || '网络繁忙')
    // Without an answer it may have been saved all the same.
    if ((await onChange()) && isSaved) settle()
  })
  return (
    <>
      <PageTitle isChanged={!isEqual(look, saved)} onReset={reset} onSave={save}>
        身份组管理
      </PageTitle>
      <h3 className={styles.label}>身份组名称</h3>
      <ChannelNameInput
        defaultValue={look.name}
        onChange={(name) => edit({ name })}
        placeholder="请输入身份组名称"
        maxLimit={24}
        customScaleNum={0.5}
        measure={channelServices.calcTextLength}
        disabled={!isEditing || !group.canEdit || !services.checkIdentityGroupNameEditAble(type)}
      />
      <IdentityGroupColorPicker
        saved={saved.color}
        current={look.color}
        isEditable={isEditing && canEditColor}
        onChoose={(color) => edit({ color })}
      />
    </>
  )
}

const toLook = ({ name, color }: IdentityGroupDetail) => ({ name: reverseEscapeChar(name), color })

interface IdentityGroupColorPickerProps {
  saved: string
  current: string
  isEditable: boolean
  onChoose: (color: string) => void
}

function IdentityGroupColorPicker(props: IdentityGroupColorPickerProps) {
  const { saved, current, isEditable, onChoose } = props
  const all = useMyChannelStaticConfig('identityColorList', noColors)
  const colors = isEditable ? uniq([...all, saved]) : [saved]
  return (
    <>
      <h3 className={styles.label}>身份组颜色</h3>
      <div className={styles.colors}>
        {colors.map((color) => (
          <button
            key={color}
            type="button"
            aria-label={color}
            aria-pressed={color === current}
            disabled={!isEditable}
            style={{ backgroundColor: color }}
            onClick={() => onChoose(color)}
          />
        ))}
      </div>
    </>
  )
}
