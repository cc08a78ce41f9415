import { dot } from '../../analytics/dots'
import { useCurrentFirstChannelInfo } from '../../channels/current-channel'
import { useCheckIsLv1Inside } from '../../channels/me/membership'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { defaultChannelBanner } from '../../components/default-pictures'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Image } from '../../components/Image/Image'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { useAppDispatch } from '../../store/app-hooks'
import { useLockFn } from '../../timing/useLockFn'
import { GuideCard } from '../GuideCard'
import { InviteDialog } from '../invite/InviteDialog'
import { shareSlice } from '../share'
import { ChannelMenu } from './ChannelMenu'
import { readWholeChannel } from './quick-read'
import styles from './SubChannelColumnHeader.module.css'
import { useFounderGuide } from './useFounderGuide'

/** Names the open channel, and offers what concerns all of it. */
export function SubChannelColumnHeader() {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const channel = useCurrentFirstChannelInfo()
  const isMember = useCheckIsLv1Inside()
  const dispatch = useAppDispatch()
  const readAll = useLockFn(readWholeChannel)
  const { name = '', bannerUrl, onlineCountSwitch, onlineFansNum = 0, totalFansNum = 0 } = channel

  function invite() {
    dispatch(shareSlice.actions.showShareDialog({ fid: firstChannelId }))
    const ext = { _pinid: String(firstChannelId) }
    dot.click('200500J0100G', ext)
  }
  return (
    <header className={styles.header}>
      <Image src={bannerUrl} defaultSrc={defaultChannelBanner} className={styles.banner} />
      <div className={styles.title}>
        <h1 data-hint={name}>{name}</h1>
        {isMember && (
          <div className={styles.actions}>
            <IconButton label="全部设为已读" className={styles.action ?? ''} onClick={readAll}>
              <Icon type="select" size={16} />
            </IconButton>
            <IconButton label="邀请他人" className={styles.action ?? ''} onClick={invite}>
              <Icon type="create-group" size={16} />
            </IconButton>
            <ChannelMenu className={styles.action} />
          </div>
        )}
      </div>
      <p className={styles.counts}>
        {Boolean(onlineCountSwitch) && onlineFansNum > 0 && <span>{onlineFansNum}在线</span>}
        <span>{totalFansNum}成员</span>
      </p>
      <Welcome />
      <HeatStrip />
      <InviteDialog />
    </header>
  )
}

function Welcome() {
  const bus = useService(InteractServices)
  const { isPending, finish } = useFounderGuide()
  if (!isPending('step1')) return null
  return (
    <GuideCard
      label="恭喜您成为频道主"
      className={styles.welcome}
      task="查看设置"
      onTask={() => bus.emit('CLICK_CHANNEL_MENU', 'CHANNEL_MANAGE')}
      onEnd={() => finish('step1')}
    >
      <b>恭喜您成为频道主</b>
      <br />
      进入频道管理，开始设置你的新频道吧~
    </GuideCard>
  )
}

function HeatStrip() {
  const { heat } = useCurrentFirstChannelInfo()
  const bus = useService(InteractServices)
  if (!heat) return null
  return (
    <button
      type="button"
      className={styles.heat}
      onClick={() => bus.emit('TASK_HOT_POP', { dialogName: 'DIALOG_TASK_HOT' })}
    >
      <Icon type="fire" size={14} />
      <b>{heat.value || 0}</b>
      <span>{heat.description}</span>
      <Icon type="arrow-right" size={12} />
    </button>
  )
}
