import type { IdentityGroupDetail } from '../../channels/identity-groups/records'
import { Icon } from '../../components/Icon/Icon'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { reverseEscapeChar } from '../../text/entities'
import styles from './identity-groups.module.css'

/** How many look after each room. */
export function SubChannelAdminStats({ groupVoList = [] }: IdentityGroupDetail) {
  const bus = useService(InteractServices)
  return (
    <>
      <h3 className={styles.label}>子频道管理员</h3>
      {groupVoList
        .filter(({ itemVoList }) => itemVoList.length > 0)
        .map(({ groupId, groupName, itemVoList }) => (
          <section key={groupId} className={styles.rooms}>
            {groupId !== 0 && <h4>{reverseEscapeChar(groupName)}</h4>}
            {itemVoList
              .filter(({ identityGroupId }) => identityGroupId)
              .map(({ identityGroupId, secondChannelId, name, count }) => (
                <button
                  key={identityGroupId}
                  type="button"
                  className={styles.row}
                  onClick={() =>
                    bus.emit('CLICK_GROUP_MENU', {
                      type: 'DIALOG_ADD_SUB_CHANNEL_USER',
                      subChannelId: secondChannelId,
                      identityGroupId,
                    })
                  }
                >
                  <span className={styles.text}>{reverseEscapeChar(name)}</span>
                  {count} 人
                  <Icon type="arrow-right" size={12} />
                </button>
              ))}
          </section>
        ))}
    </>
  )
}
