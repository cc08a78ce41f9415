import { memo } from 'react'
import type { ChatListMessage } from '../messages/chat-list-message'
import { MessageContainer } from '../messages/MessageContainer'
import { MessageOrigin } from '../messages/message-origin'

interface MessageListRenderProps {
  messageListData: readonly ChatListMessage[]
  firstChannelId: number
  secondChannelId: number
  isLv2Visitor: boolean
}

/** The messages of a chat, each drawn again only when it changes itself. */
export const MessageListRender = memo(function MessageListRender({
  messageListData,
  ...place
}: MessageListRenderProps) {
  return messageListData.map((message) => (
    <MessageContainer
      key={message.ID}
      message={message}
      origin={MessageOrigin.MessageList}
      {...place}
    />
  ))
})
