import { lazy, Suspense, useState } from 'react'
import { dot } from '../../analytics/dots'
import { useCurrentFirstChannelInfo } from '../../channels/current-channel'
import { useMyFirstChannelInfoByID } from '../../channels/me/my-user-data'
import { UserServices } from '../../channels/user-services'
import { Badge } from '../../components/Badge/Badge'
import { Icon } from '../../components/Icon/Icon'
import { useService } from '../../services/service-look-up'
import { formatUnreadCount } from '../../text/counts'
import styles from './UserValidationEntry.module.css'

const UserValidationDialog = lazy(() => import('./UserValidationDialog'))

const REVIEW = 2

/** Leads the managers of a channel to those who want to join it. */
export function UserValidationEntry() {
  const users = useService(UserServices)
  const channel = useCurrentFirstChannelInfo()
  const { id = 0, newUserApplyNum = 0, newUserApplyLatestTime = 0 } = channel
  const seen = useMyFirstChannelInfoByID(id)?.newUserApplyLatestClickMark
  const [openFor, setOpenFor] = useState<number>()
  if (Number(channel.channelEnterType) !== REVIEW || Number(channel.showNewUserVerify) !== 1) {
    return null
  }

  const hasNews = newUserApplyNum > 0 && seen !== newUserApplyLatestTime
  function open() {
    const _badge_status = hasNews ? String(newUserApplyNum) : '0'
    dot.click('200500J01011', { _pinid: id, _badge_status })
    users.updateChannelInfo({
      firstChannelID: id,
      newUserApplyLatestClickMark: newUserApplyLatestTime,
    })
    setOpenFor(id)
  }
  return (
    <>
      <button type="button" className={styles.entry} onClick={open}>
        <Icon type="validate_user_btn" size={16} />
        <span>频道新人验证</span>
        {hasNews && <Badge>{formatUnreadCount(newUserApplyNum)}</Badge>}
      </button>
      {openFor === id && (
        <Suspense>
          <UserValidationDialog firstChannelId={id} onClose={() => setOpenFor(undefined)} />
        </Suspense>
      )}
    </>
  )
}
