import { useEffect, useSyncExternalStore } from 'react'
import { useCheckIsLv1Visitor } from '../channels/me/membership'
import { Empty } from '../components/Empty/Empty'
import { useService } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { requestServices } from './chat-content-request-services'
import { chatMessageService } from './chat-message-service'
import { MessageListRender } from './MessageListRender'
import { MessageScroller } from './MessageScroller'
import styles from './MessageScroller.module.css'

interface MessageListViewProps {
  firstChannelId: number
  secondChannelId: number
}

/** The messages of a text room, with more of them wherever the reader comes to an end. */
export function MessageListView({ firstChannelId, secondChannelId }: MessageListViewProps) {
  const data = useSyncExternalStore(chatMessageService.subscribeUpdate, chatMessageService.getData)
  const isLv2Visitor = useCheckIsLv1Visitor()
  const streams = useService(StreamServices)
  useEffect(() => {
    const subscription = streams.subscribe('CHAT_MESSAGE_SCROLL_TO_BOTTOM', showNewest)
    return () => subscription.unsubscribe()
  }, [streams])

  const isEmpty = data.isFirstPage && data.isLastPage && data.messageList.length === 0
  return (
    <MessageScroller data={data}>
      {isEmpty && <Empty size={96} className={styles.nothing ?? ''} />}
      <MessageListRender
        messageListData={data.messageList}
        firstChannelId={firstChannelId}
        secondChannelId={secondChannelId}
        isLv2Visitor={isLv2Visitor}
      />
    </MessageScroller>
  )
}

function showNewest(isWanted = true) {
  if (!isWanted) return
  if (chatMessageService.getData().isLastPage) chatMessageService.goToBottom()
  else requestServices.getLatestMessageList()
}
