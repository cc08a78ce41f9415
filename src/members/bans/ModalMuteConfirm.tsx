import { useState } from 'react'
import { RouteService } from '../../channels/entering/route-service'
import { selectFirstChannelById } from '../../channels/first-channels'
import { ConfirmDialog } from '../../components/ConfirmDialog/ConfirmDialog'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { getSetting } from '../../services/settings'
import { getStore } from '../../store/app-store'
import { openLink } from '../../text/links'
import type { Mute } from '../dialog-events'
import styles from './bans.module.css'

const selectBlackRoom = (firstChannelId: number) =>
  selectFirstChannelById(getStore().getState(), firstChannelId)?.blackSubChannelId

/** Tells the user that he was banned, and where he can ask for mercy. */
export function ModalMuteConfirm() {
  const route = useService(RouteService)
  const [mute, setMute] = useState<Mute>()
  useInteractEvents(({ type, data }) => {
    if (type === 'SHOW_MUTE') setMute(data)
  })
  if (!mute) return null

  const { firstChannelId, muteReason, muteTime } = mute
  const isHere = firstChannelId !== undefined
  return (
    <ConfirmDialog
      open
      title={isHere ? '你在当前频道已被禁言' : '你已被全频道禁言'}
      closeable={false}
      width={320}
      okText={isHere ? '去申诉' : '联系客服'}
      cancelText="我知道了"
      onOk={() => {
        if (isHere) route.jumpToChannel(firstChannelId, selectBlackRoom(firstChannelId))
        else openLink(getSetting('KE_FU_URL'))
      }}
      onClose={() => setMute(undefined)}
      content={
        <>
          <p className={styles.line}>禁言原因： {muteReason}</p>
          <p className={styles.line}>禁言时长： {muteTime}</p>
          <p className={styles.tip}>
            {isHere ? '如有疑问，请访问小黑屋子频道，进行申诉' : '如有疑问，请联系平台客服。'}
          </p>
        </>
      }
    />
  )
}
