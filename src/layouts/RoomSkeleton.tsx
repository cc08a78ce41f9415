import { isChatType, isVoiceType } from '#common/channel-kinds'
import { useCurrentVisitChannelID } from '../channels/current-visit'
import { useSecondChannelInfoByID } from '../channels/sub-channels'
import { Icon } from '../components/Icon/Icon'
import styles from './RoomSkeleton.module.css'

const useCurrentSubChannel = () =>
  useSecondChannelInfoByID(useCurrentVisitChannelID().secondChannelId)

/** The shape of a room while it is being entered. */
export function RoomSkeleton() {
  const type = useCurrentSubChannel()?.secondChannelType
  return (
    <div className={styles.room}>
      <ChannelTitleSketleton />
      {isChatType(type) && (
        <div className={styles.input}>
          <Icon type="local" />
          <span>说点什么吧</span>
          <Icon type="input-add" />
        </div>
      )}
    </div>
  )
}

export function ChannelTitleSketleton() {
  const subChannel = useCurrentSubChannel()
  const type = subChannel?.secondChannelType
  return (
    <header className={styles.title}>
      {subChannel && (
        <>
          {isVoiceType(type) ? (
            <Icon type="mic" size={20} />
          ) : (
            <Icon type={isChatType(type) ? 'chat-header' : 'subchannel-post'} size={16} />
          )}
          <h1>{subChannel.secondChannelName}</h1>
        </>
      )}
    </header>
  )
}
