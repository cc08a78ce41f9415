import { useEffect, useEffectEvent, useState } from 'react'
import type { Observable } from 'rxjs'
import { RoleGroupType } from '#common/identity-groups'
import type { ApiEnvelope } from '#common/webapi/types'
import { dot } from '../../analytics/dots'
import { replyOf } from '../../channels/channel-api'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { RoleTag } from '../../channels/identity-groups/RoleTag'
import type { IdentityGroupDetail } from '../../channels/identity-groups/records'
import { Avatar } from '../../components/Avatar/Avatar'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { HoverPanel } from '../../components/HoverPanel/HoverPanel'
import { Icon } from '../../components/Icon/Icon'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { reverseEscapeChar } from '../../text/entities'
import { useSaves } from '../../timing/useSaves'
import { useDraft } from '../useDraft'
import styles from './identity-groups.module.css'

const LONGEST_TAG = 5
const MENTION_DOT = '200500J01017'

interface GroupSettingsProps {
  address: { firstChannelId: number; identityGroupId: string }
  detail: IdentityGroupDetail
}

/** Whether chats show the group beside its members' names, and how it is called there. */
export function IdentityGroupCommonSettings({ address, detail }: GroupSettingsProps) {
  const services = useService(IdentityServices)
  const [isShown, setShown] = useSaved(Boolean(detail.showTagName), (isOn) =>
    services.modifyIdentityTagName({ ...address, showTagName: Number(isOn) }),
  )
  const ownTag = reverseEscapeChar(detail.tagName || detail.name)
  const [tag, setTag] = useSaved([...ownTag].slice(0, LONGEST_TAG).join(''), (tagName) =>
    services.modifyIdentityTagName({ ...address, tagName }),
  )
  const [typed, setTyped] = useState<string>()
  // What nobody changed may be a part of the tag, or the group's name.
  const saveTag = () => {
    const text = typed?.trim()
    if (text && text !== tag) setTag(text)
  }
  return (
    <>
      <h3 className={styles.label}>通用设置</h3>
      <SwitchRow
        name="显示到聊天子频道"
        tip={<TagTip color={detail.color} tag={tag} />}
        isOn={isShown}
        onToggle={() => setShown(!isShown)}
      />
      {isShown && (
        <div className={styles.tag}>
          <h4>- 身份组标签名称</h4>
          <ChannelNameInput
            defaultValue={typed ?? tag}
            maxLimit={LONGEST_TAG}
            placeholder="默认身份组名称，可修改，最多5个字符"
            onChange={setTyped}
            onBlur={saveTag}
          />
        </div>
      )}
    </>
  )
}

/** With a line as it will stand in chats. */
function TagTip({ color, tag }: { color: string; tag: string }) {
  const { nickname, avatar } = useAppSelector((state) => state.user.myUserInfo)
  return (
    <HoverPanel label="身份组标识" trigger={<Icon type="tips" size={16} />}>
      开启后，该身份组成员在聊天子频道发言时，会显示当前身份组标识。
      <span className={styles.sample}>
        <Avatar src={avatar} size={28} />
        {nickname}
        <RoleTag color={color}>{tag}</RoleTag>
      </span>
    </HoverPanel>
  )
}

/** Who may mention the group. */
export function MentionSwitch({
  address,
  detail,
  type,
}: GroupSettingsProps & { type: RoleGroupType }) {
  const services = useService(IdentityServices)
  const { onlyManageAtStatus } = detail
  const ext = {
    _pinid: String(address.firstChannelId),
    _source: '2',
    _id_gid: address.identityGroupId,
  }
  const [isOn, set] = useSaved(onlyManageAtStatus === 1, (isOn) =>
    services.modifyIdentityOnlyManageAt({
      ...address,
      onlyManageAtStatus: Number(isOn),
      secondChannelManage: Number(type === RoleGroupType.GROUP_TYPE_SUB_ADMIN),
    }),
  )
  const expose = useEffectEvent(() =>
    dot.expose(MENTION_DOT, { ...ext, _is_open: String(onlyManageAtStatus) }),
  )
  useEffect(() => expose(), [])
  async function toggle() {
    const isAccepted = await set(!isOn)
    dot.click(MENTION_DOT, { ...ext, _radio_ck_res: String(Number(isAccepted !== isOn)) })
  }
  return (
    <SwitchRow
      name="仅频道管理者可以@该身份组"
      description="管理者范围：频道主、管理员、子频道管理员"
      isOn={isOn}
      onToggle={toggle}
    />
  )
}

/** A setting that is saved as soon as it is changed, and ends as what was accepted last. */
function useSaved<Value extends string | boolean>(
  saved: Value,
  send: (value: Value) => Observable<ApiEnvelope | undefined>,
) {
  const [accepted, setAccepted] = useDraft(saved)
  const [shown, show] = useDraft(saved)
  const saves = useSaves({
    value: accepted,
    async save(value) {
      const reply = await replyOf(send(value))
      const isAccepted = reply?.error === 0
      if (isAccepted) setAccepted(value)
      return isAccepted
    },
    show,
  })
  return [shown, (value: Value) => saves.set(value)] as const
}
