import { FANS_ATTRIBUTE_TYPE } from '#common/identity-groups'
import { newestOf, replyOf } from '../../channels/channel-api'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import type { FansAttributeCondition } from '../../channels/identity-groups/records'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import { Dialog } from '../../components/Dialog/Dialog'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { useChannelManageStore } from '../channel-management'
import { useChanges } from '../useChanges'
import styles from './identity-groups.module.css'

const { FANS_ATTRIBUTE_TYPE_DIAMOND_FANS: DIAMOND, FANS_ATTRIBUTE_TYPE_DIY_FANS_LEVEL: LEVEL } =
  FANS_ATTRIBUTE_TYPE
const HIGHEST = 50

function toChoice(conditions: FansAttributeCondition[]) {
  const level = conditions.find(({ fansAttributeType }) => fansAttributeType === LEVEL)
  const isDiamond = conditions.some(({ fansAttributeType }) => fansAttributeType === DIAMOND)
  return { isDiamond, hasLevel: level !== undefined, level: level?.value ?? 0 }
}

interface FansConditionsDialogProps {
  firstChannelId: number
  group: IdentityGroupItem
  onClose: () => void
}

export function FansConditionsDialog(props: FansConditionsDialogProps) {
  const { firstChannelId, group, onClose } = props
  const services = useService(IdentityServices)
  const bus = useService(InteractServices)
  const saved = toChoice(useChannelManageStore('fansAttributeTypes'))
  const { changes, edit } = useChanges(saved)
  const { isDiamond, hasLevel, level } = { ...saved, ...changes }

  async function save() {
    const { identityGroupId = '', createType, type } = group
    const address = { firstChannelId, identityGroupId }
    // Only all conditions can be saved, with what another manager has changed.
    const newest = await newestOf(services.getIdentityGroupDetail({ ...address, type, refresh: 1 }))
    if (!newest) return false
    const conditions = newest.fansAttributeTypes
    const chosen = { ...toChoice(conditions), ...changes }
    if (!chosen.isDiamond && !chosen.hasLevel) {
      notify('info', '请勾选设置')
      return false
    }
    if (chosen.hasLevel && (chosen.level < 1 || chosen.level > HIGHEST)) {
      notify('info', '请在粉丝牌子等级处输入1～50的数字')
      return false
    }
    const fansAttributeTypes = [
      ...(chosen.isDiamond ? [{ fansAttributeType: DIAMOND, value: 0 }] : []),
      ...(chosen.hasLevel ? [{ fansAttributeType: LEVEL, value: chosen.level }] : []),
      // Those that can't be chosen here stay.
      ...conditions.filter(({ fansAttributeType: type }) => type !== DIAMOND && type !== LEVEL),
    ]
    const reply = await replyOf(
      services.modifyIdentityGroupFansAttrs({ ...address, createType, fansAttributeTypes }),
    )
    if (reply?.error === 0) bus.emit('DIALOG_ADDUSER_CHANGE')
    return true
  }
  return (
    <Dialog
      open
      width={510}
      title="添加成员"
      hasFooterLine
      okText="确认"
      cancelText="取消"
      okIsAsync
      onOk={save}
      onClose={onClose}
    >
      <h3 className={styles.label}>按粉丝属性添加</h3>
      <Checkbox
        label="钻石粉丝"
        checked={isDiamond}
        onChange={() => edit({ isDiamond: !isDiamond })}
      />
      <div className={styles.group}>
        <Checkbox
          label="粉丝牌等级≥"
          checked={hasLevel}
          onChange={() => edit({ hasLevel: !hasLevel })}
        />
        <input
          aria-label="粉丝牌等级"
          className={styles.level}
          disabled={!hasLevel}
          value={hasLevel && level > 0 ? level : ''}
          onChange={({ target }) => edit({ level: Number(target.value.replace(/\D/g, '')) })}
        />
      </div>
      <p className={styles.tip}>*身份组成员会根据设定的粉丝属性自动加入或移除</p>
      <p className={styles.tip}>成员列表获取可能会需要几分钟时间，不影响设置子频道查看和发言权限</p>
    </Dialog>
  )
}
