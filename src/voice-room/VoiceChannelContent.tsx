import { useEffect } from 'react'
import { useCurrentVisitChannelID } from '../channels/entering/current-visit'
import { useChannelPagePv } from '../channels/entering/page-views'
import { JoinApply } from '../channels/joining/JoinApply'
import { useCheckIsLv1Visitor } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { Empty } from '../components/Empty/Empty'
import { Icon } from '../components/Icon/Icon'
import { useService } from '../services/service-look-up'
import { getStore } from '../store/app-store'
import { ChannelVoiceListServices } from '../voice/channel-voice-list-services'
import { voiceDots } from '../voice/voice-dots'
import { EnterBar } from './EnterBar'
import styles from './voice-room.module.css'

/** The page of a voice room. Whoever looks at it doesn't talk yet. */
export function VoiceChannelContent() {
  const { firstChannelId, isJoinedVoiceChannel, secondChannelId } = useCurrentVisitChannelID()
  const room = useSecondChannelInfoByID(secondChannelId)
  const isVisitor = useCheckIsLv1Visitor()
  const list = useService(ChannelVoiceListServices)
  useEffect(() => {
    list.init({ firstChannelId, secondChannelId })
    return () => list.unmount()
  }, [list, firstChannelId, secondChannelId])
  return (
    <div className={styles.page}>
      <header className={styles.title}>
        <Icon type="mic" size={20} />
        <h1>{room?.secondChannelName}</h1>
      </header>
      <div className={styles.stage}>
        <PreviewMode isEmpty={!room?.onlinePeopleNum && !isJoinedVoiceChannel} />
      </div>
      <div className={styles.bottom}>
        {isVisitor ? <JoinApply noPadding /> : !isJoinedVoiceChannel && <EnterBar />}
      </div>
    </div>
  )
}

/** Stands where the people will be. */
function PreviewMode({ isEmpty }: { isEmpty: boolean }) {
  useChannelPagePv(({ isLeavePage, ext }) => {
    if (isLeavePage) return
    const { _need_password: _msg, ...place } = ext
    const { voiceMode: _voice_pin_mode } = getStore().getState().voiceCornerMenuStore
    voiceDots.Point_200500J04003_Expose_Dot({ ...place, _voice_pin_mode, _msg })
  })
  return isEmpty && <Empty emptyText="当前没人在语音子频道，快来聊天吧～" />
}
