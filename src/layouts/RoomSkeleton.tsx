import { isChatType, isVoiceType } from '#common/channel-kinds'
import { JoinApply } from '../channels/joining/JoinApply'
import { useCheckIsLv1Visitor } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { ChannelTitle } from '../chat/ChannelTitle'
import input from '../chat/input/ContentEditor.module.css'
import { ScreenshotButton } from '../chat/input/ScreenshotButton'
import { LoadingBlock } from '../chat/LoadingBlock'
import { Empty } from '../components/Empty/Empty'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { Spinner } from '../components/Spinner/Spinner'
import { MemberList } from '../members/MemberList'
import { VoiceTitle } from '../voice-room/VoiceTitle'
import styles from './RoomSkeleton.module.css'

/** The shape of a room while it is being entered: what the next room has as well stays in place. */
export function RoomSkeleton() {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const type = useSecondChannelInfoByID(secondChannelId)?.secondChannelType
  const isVisitor = useCheckIsLv1Visitor()
  const isChat = isChatType(type)
  const isVoice = isVoiceType(type)
  const isText = type !== undefined && !isVoice
  return (
    <div className={styles.room}>
      {/* The room's own title, whose buttons wait until it has been entered. */}
      <div className={styles.title} inert>
        {isVoice && <VoiceTitle />}
        {isText && <ChannelTitle {...{ firstChannelId, secondChannelId }} />}
      </div>
      <div className={styles.columns}>
        <div className={styles.chat}>
          <div className={styles.messages}>
            {isChat && <LoadingBlock isLoading />}
            {isVoice && (
              <Empty
                className={styles.waiting ?? ''}
                icon={<Spinner />}
                emptyText="数据加载中..."
              />
            )}
          </div>
          {isChat && (isVisitor ? <JoinApply /> : <InputSkeleton />)}
        </div>
        {isText && <MemberList showSkeleton />}
      </div>
    </div>
  )
}

const InputSkeleton = () => (
  <div className={input.bar} inert>
    <div className={input.field}>
      <span className={input.closed}>说点什么吧</span>
      <ScreenshotButton />
      <IconButton label="表情">
        <Icon type="emoji" size={20} />
      </IconButton>
      <IconButton label="更多">
        <Icon type="input-add" size={20} />
      </IconButton>
    </div>
  </div>
)
