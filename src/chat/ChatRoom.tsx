import { useEffect } from 'react'
import { isListLiveType, isPostType } from '#common/channel-kinds'
import { TodoReminder } from '../activities/to-do/TodoReminder'
import { useChannelPagePv } from '../channels/entering/page-views'
import { JoinApply } from '../channels/joining/JoinApply'
import { useCheckIsLv1Inside } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { ErrorBoundary } from '../components/ErrorBoundary'
import { MemberList } from '../members/MemberList'
import { ImagePreview } from '../messages/viewer/ImagePreview'
import { HintComponent, NewestHint } from './anchors/HintComponent'
import { ChannelTitle } from './ChannelTitle'
import styles from './ChatRoom.module.css'
import { ContentEditor } from './input/ContentEditor'
import { GuideForShare } from './input/GuideForShare'
import { RoomChannel } from './live-rooms/RoomChannel'
import { MessageListView } from './MessageListView'
import { TopPanel } from './pins/TopPanel'
import { roomDots } from './room-dots'
import { followPictures } from './room-pictures'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

/** A room that one reads and writes in. */
export function ChatRoom({ firstChannelId, secondChannelId }: Room) {
  useEffect(() => followPictures(), [])

  return (
    <>
      <ChannelTitle firstChannelId={firstChannelId} secondChannelId={secondChannelId} />
      <div className={styles.columns}>
        <div className={styles.chat}>
          <div className={styles.above}>
            <ErrorBoundary fallback={null}>
              <TopPanel firstChannelId={firstChannelId} secondChannelId={secondChannelId} />
            </ErrorBoundary>
            <HintComponent firstChannelId={firstChannelId} secondChannelId={secondChannelId} />
          </div>
          <ChatContent firstChannelId={firstChannelId} secondChannelId={secondChannelId} />
        </div>
        <MemberList />
      </div>
      <ImagePreview />
    </>
  )
}

function ChatContent(room: Room) {
  const type = useSecondChannelInfoByID(room.secondChannelId)?.secondChannelType
  if (isPostType(type)) return null
  if (isListLiveType(type)) return <RoomChannel secondChannelId={room.secondChannelId} />
  return <MessageContent {...room} />
}

/** The messages, and below them where one writes. */
function MessageContent(room: Room) {
  const isInside = useCheckIsLv1Inside()
  useChannelPagePv(roomDots.viewed)
  return (
    <>
      <MessageListView {...room} />
      <div className={styles.input}>
        <NewestHint {...room} />
        <ErrorBoundary fallback={null}>
          <TodoReminder key={room.secondChannelId} {...room} />
        </ErrorBoundary>
        {isInside ? <ContentEditor {...room} /> : <JoinApply />}
        <GuideForShare {...room} />
      </div>
    </>
  )
}
