import { union } from 'es-toolkit'
import type { RoleGroupType } from '#common/identity-groups'
import type { IdentityGroupDetail } from '../../channels/identity-groups/records'
import { Icon } from '../../components/Icon/Icon'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { FIXED_PERMISSIONS, GROUP_TYPES_WITH_ROOMS } from './group-permissions'
import styles from './identity-groups.module.css'

interface IdentityGroupPermissionsProps {
  type: RoleGroupType
  detail: IdentityGroupDetail
}

export function IdentityGroupPermissions({ type, detail }: IdentityGroupPermissionsProps) {
  const bus = useService(InteractServices)
  const fixed = FIXED_PERMISSIONS[type]
  const { viewedSecondChannelIdList } = detail
  const voicedSecondChannelIdList = spokenRooms(detail)
  const rooms = [
    {
      count: viewedSecondChannelIdList.length,
      request: { dialogTitle: '可查看的子频道', type: 'view', viewedSecondChannelIdList },
    },
    {
      count: voicedSecondChannelIdList.length,
      request: { dialogTitle: '可发言的子频道', type: 'voice', voicedSecondChannelIdList },
    },
  ] as const
  return (
    <>
      {fixed && <h3 className={styles.label}>身份组权限</h3>}
      {fixed?.map(({ subtitle = '', points }) => (
        <section key={subtitle} className={styles.points}>
          {subtitle && <h4>{subtitle}</h4>}
          {points.map(([title, description]) => (
            <p key={title}>
              {title}
              <small>{description}</small>
            </p>
          ))}
        </section>
      ))}
      {GROUP_TYPES_WITH_ROOMS.includes(type) && (
        <>
          <h3 className={styles.label}>对应子频道权限</h3>
          <div className={styles.rooms}>
            {rooms.map(({ count, request }) => (
              <button
                key={request.type}
                type="button"
                className={styles.row}
                onClick={() =>
                  bus.emit('SHOW_DIALOG', { dialogName: 'DIALOG_SELECT_SUBCHANNEL', ...request })
                }
              >
                <span className={styles.text}>{request.dialogTitle}</span>
                {count}个子频道
                <Icon type="arrow-right" size={12} />
              </button>
            ))}
          </div>
        </>
      )}
    </>
  )
}

/** Text and voice rooms are listed apart. */
export const spokenRooms = (detail: IdentityGroupDetail): number[] =>
  union(detail.voicedSecondChannelIdList.map(Number), detail.audioSecondChannelIdList.map(Number))
