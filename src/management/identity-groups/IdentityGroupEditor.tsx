import { uniq } from 'es-toolkit'
import { type ReactNode, useState } from 'react'
import { firstValueFrom } from 'rxjs'
import { RoleGroupType } from '#common/identity-groups'
import { ChannelServices } from '../../channels/channel-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import type { IdentityGroupDetail } from '../../channels/identity-groups/records'
import { useMyChannelStaticConfig } from '../../channels/me/my-user-data'
import { useLoaded } from '../../channels/useLoaded'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { Icon } from '../../components/Icon/Icon'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { Spinner } from '../../components/Spinner/Spinner'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { reverseEscapeChar } from '../../text/entities'
import { useLockFn } from '../../timing/useLockFn'
import { useSaves } from '../../timing/useSaves'
import { PageTitle } from '../PageTitle'
import { IdentityGroupMembers } from './IdentityGroupMembers'
import styles from './identity-groups.module.css'
import { ModalSubChannelSelector, type RoomRight, roomsWith } from './ModalSubChannelSelector'

const { GROUP_TYPE_DIY, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_BLACK, GROUP_TYPE_NORMAL } = RoleGroupType
const ROOM_TYPES: readonly RoleGroupType[] = [GROUP_TYPE_DIY, GROUP_TYPE_BLACK, GROUP_TYPE_NORMAL]
const RIGHTS = [
  { right: 'view', title: '可查看的子频道' },
  { right: 'voice', title: '可发言的子频道' },
] as const
const noColors: string[] = []

interface IdentityGroupEditorProps {
  firstChannelId: number
  group: IdentityGroupItem
  groups: readonly IdentityGroupItem[]
  onOpen: (group: IdentityGroupItem) => void
  onChange: () => Promise<void>
  onBack: () => void
}

export function IdentityGroupEditor(props: IdentityGroupEditorProps) {
  const { firstChannelId, group, groups, onOpen, onChange, onBack } = props
  const services = useService(IdentityServices)
  const { identityGroupId = '', type } = group
  const [detail, reload] = useLoaded(() =>
    firstValueFrom(
      services.getIdentityGroupDetail({ firstChannelId, type, identityGroupId, refresh: 1 }),
    ).catch(() => undefined),
  )
  useInteractEvents((event) => {
    if (event.type !== 'DIALOG_ADDUSER_CHANGE') return
    reload()
    onChange()
  })
  return (
    <div className={styles.editor}>
      <nav aria-label="身份组" className={styles.list}>
        <button type="button" onClick={onBack}>
          <Icon type="back" size={16} />
          返回
        </button>
        {groups.map((each) => (
          <button
            key={each.identityGroupId ?? ''}
            type="button"
            aria-current={each === group}
            onClick={() => onOpen(each)}
          >
            <span style={{ color: each.color }}>
              <Icon type="group-user" size={16} />
            </span>
            <span>{reverseEscapeChar(each.name)}</span>
          </button>
        ))}
      </nav>
      <div className={styles.pane}>
        {detail ? (
          <Settings
            firstChannelId={firstChannelId}
            group={group}
            detail={detail}
            onChange={async () => {
              await Promise.all([reload(), onChange()])
            }}
          />
        ) : (
          <Spinner />
        )}
      </div>
    </div>
  )
}

interface SettingsProps {
  firstChannelId: number
  group: IdentityGroupItem
  detail: IdentityGroupDetail
  onChange: () => Promise<void>
}

function Settings({ firstChannelId, group, detail, onChange }: SettingsProps) {
  const services = useService(IdentityServices)
  const channelServices = useService(ChannelServices)
  const { identityGroupId = '', type, canEdit, canEditColor } = group
  const address = { firstChannelId, identityGroupId }
  const savedName = reverseEscapeChar(detail.name)
  const [typedName, setName] = useState<string>()
  const [chosenColor, setColor] = useState<string>()
  const name = typedName ?? savedName
  const color = chosenColor ?? detail.color
  const allColors = useMyChannelStaticConfig('identityColorList', noColors)
  const colors = canEdit && canEditColor ? uniq([...allColors, detail.color]) : [detail.color]
  const [selecting, setSelecting] = useState<{ right: RoomRight; title: string }>()
  const savedTag = [...reverseEscapeChar(detail.tagName || detail.name)].slice(0, 5).join('')
  const [tag, setTag] = useState<string>()
  const saveTag = () => {
    const tagName = tag?.trim()
    if (tagName && tagName !== savedTag) {
      services.modifyIdentityTagName({ ...address, tagName }).subscribe({ error: () => {} })
    }
  }
  const isOfRooms = type === GROUP_TYPE_SUB_ADMIN

  const reset = () => {
    setName(undefined)
    setColor(undefined)
  }
  const save = useLockFn(async () => {
    if (!name.trim()) {
      notify('info', '请输入身份组名称')
      return
    }
    const look = services.modifyIdentityGroupBaseInfo({ ...address, name, color })
    const reply = await firstValueFrom(look).catch(() => undefined)
    if (Number(reply?.error) !== 0) {
      notify('info', reply?.msg || '网络繁忙')
      return
    }
    notify('success', '修改身份组信息成功')
    await onChange()
    reset()
  })
  return (
    <>
      <PageTitle
        isChanged={name !== savedName || color !== detail.color}
        onReset={reset}
        onSave={save}
      >
        身份组管理
      </PageTitle>
      <h3 className={styles.label}>身份组名称</h3>
      <ChannelNameInput
        defaultValue={name}
        onChange={setName}
        placeholder="请输入身份组名称"
        maxLimit={24}
        customScaleNum={0.5}
        measure={channelServices.calcTextLength}
        disabled={!canEdit || type !== GROUP_TYPE_DIY}
      />
      <h3 className={styles.label}>身份组颜色</h3>
      <div className={styles.colors}>
        {colors.map((each) => (
          <button
            key={each}
            type="button"
            aria-label={each}
            aria-pressed={each === color}
            disabled={colors.length < 2}
            style={{ background: each }}
            onClick={() => setColor(each)}
          />
        ))}
      </div>
      {!isOfRooms && (
        <>
          <h3 className={styles.label}>通用设置</h3>
          <SavedSwitch
            name="显示到聊天子频道"
            description="开启后，该身份组成员在聊天子频道发言时，会显示当前身份组标识。"
            isOn={Boolean(detail.showTagName)}
            save={(isOn) =>
              services.modifyIdentityTagName({ ...address, showTagName: Number(isOn) })
            }
          >
            <h3 className={styles.label}>- 身份组标签名称</h3>
            <ChannelNameInput
              defaultValue={tag ?? savedTag}
              maxLimit={5}
              placeholder="默认身份组名称，可修改，最多5个字符"
              onChange={setTag}
              onBlur={saveTag}
            />
          </SavedSwitch>
        </>
      )}
      {detail.enableIdentityOnlyManageAt === 1 && (
        <SavedSwitch
          name="仅频道管理者可以@该身份组"
          description="管理者范围：频道主、管理员、子频道管理员"
          isOn={detail.onlyManageAtStatus === 1}
          save={(isOn) =>
            services.modifyIdentityOnlyManageAt({
              ...address,
              onlyManageAtStatus: Number(isOn),
              secondChannelManage: Number(isOfRooms),
            })
          }
        />
      )}
      {isOfRooms ? (
        <RoomAdministrators detail={detail} />
      ) : (
        <IdentityGroupMembers {...{ firstChannelId, group, detail }} />
      )}
      {ROOM_TYPES.includes(type) && (
        <>
          <h3 className={styles.label}>对应子频道权限</h3>
          <div className={styles.rooms}>
            {RIGHTS.map(({ right, title }) => (
              <button key={right} type="button" onClick={() => setSelecting({ right, title })}>
                <span>{title}</span>
                {roomsWith(right, detail).length}个子频道
                <Icon type="arrow-right" size={12} />
              </button>
            ))}
          </div>
        </>
      )}
      {selecting && (
        <ModalSubChannelSelector
          {...{ firstChannelId, group, detail, onChange }}
          {...selecting}
          onClose={() => setSelecting(undefined)}
        />
      )}
    </>
  )
}

interface SavedSwitchProps {
  name: string
  description: string
  isOn: boolean
  /** Shown while it is on. */
  children?: ReactNode
  save: (isOn: boolean) => ReturnType<IdentityServices['modifyIdentityTagName']>
}

function SavedSwitch({ name, description, isOn, save, children }: SavedSwitchProps) {
  const [accepted, setAccepted] = useState(isOn)
  const [shown, show] = useState(isOn)
  const saves = useSaves({
    value: accepted,
    async save(value) {
      const reply = await firstValueFrom(save(value)).catch(() => undefined)
      if (!reply) notify('error', '网络繁忙')
      if (Number(reply?.error) !== 0) return false
      setAccepted(value)
      return true
    },
    show,
  })
  const row = { name, description, isOn: shown }
  return (
    <>
      <SwitchRow {...row} onToggle={() => void saves.set(!shown)} />
      {shown && children}
    </>
  )
}

/** How many look after each room. */
function RoomAdministrators({ detail }: { detail: IdentityGroupDetail }) {
  const bus = useService(InteractServices)
  return (
    <>
      <h3 className={styles.label}>子频道管理员</h3>
      {detail.groupVoList?.map(({ groupId, groupName, itemVoList }) => (
        <section key={groupId} className={styles.rooms}>
          {groupId !== 0 && itemVoList.length > 0 && <h4>{reverseEscapeChar(groupName)}</h4>}
          {itemVoList.map(({ identityGroupId, secondChannelId, name, count }) => (
            <button
              key={identityGroupId}
              type="button"
              onClick={() =>
                bus.emit('CLICK_GROUP_MENU', {
                  type: 'DIALOG_ADD_SUB_CHANNEL_USER',
                  subChannelId: secondChannelId,
                  identityGroupId,
                })
              }
            >
              <span>{reverseEscapeChar(name)}</span>
              {count} 人
              <Icon type="arrow-right" size={12} />
            </button>
          ))}
        </section>
      ))}
    </>
  )
}
