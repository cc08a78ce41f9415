import { isChatType, isVoiceType } from '#common/channel-kinds'
import { useCurrentVisitChannelID } from '../channels/entering/current-visit'
import { JoinApply } from '../channels/joining/JoinApply'
import { useCheckIsLv1Visitor } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { LoadingBlock } from '../chat/LoadingBlock'
import { Icon } from '../components/Icon/Icon'
import { MemberList } from '../members/MemberList'
import styles from './RoomSkeleton.module.css'

const useCurrentSubChannel = () =>
  useSecondChannelInfoByID(useCurrentVisitChannelID().secondChannelId)

/** The shape of a room while it is being entered: what the next room has as well stays in place. */
export function RoomSkeleton() {
  const type = useCurrentSubChannel()?.secondChannelType
  const isVisitor = useCheckIsLv1Visitor()
  const isChat = isChatType(type)
  const hasMembers = type !== undefined && !isVoiceType(type)
  return (
    <div className={styles.room}>
      <ChannelTitleSketleton />
      <div className={styles.columns}>
        <div className={styles.chat}>
          <div className={styles.messages}>{isChat && <LoadingBlock isLoading />}</div>
          {isChat && (isVisitor ? <JoinApply /> : <InputSkeleton />)}
        </div>
        {hasMembers && <MemberList showSkeleton />}
      </div>
    </div>
  )
}

const InputSkeleton = () => (
  <div className={styles.input}>
    <span>说点什么吧</span>
    <Icon type="emoji" size={20} />
    <Icon type="input-add" size={20} />
  </div>
)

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
