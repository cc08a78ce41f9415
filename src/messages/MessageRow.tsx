import dayjs from 'dayjs'
import { ActionRow } from './actions/ActionRow'
import { hasRow } from './chat-list-message'
import { readCustomData } from './custom-data'
import styles from './MessageRow.module.css'
import { bodyOf, type MessageBodyProps } from './message-bodies'
import { messageListPort } from './message-list-port'
import { MessageOrigin } from './message-origin'
import { ReplyMessage } from './ReplyMessage'
import { EmojiList } from './reactions/EmojiList'
import { UserInfo } from './UserInfo'

export interface MessageRowProps extends MessageBodyProps {
  /** Whether the sender's header stands above it. */
  hasUserInfo: boolean
}

/** A message with what belongs to it: its sender, the message that it answers and its content. */
export function MessageRow({ hasUserInfo, ...body }: MessageRowProps) {
  const { message, origin } = body
  if (!hasRow(message)) return null
  const Body = bodyOf(message)
  const hasReactions = Boolean(message.emojiList?.length)
  const reply = readCustomData(message).messageReply
  const jump =
    origin === MessageOrigin.TopPanel ? () => messageListPort.jumpTo(message.sequence) : undefined
  return (
    <ActionRow
      target={body}
      id={origin === MessageOrigin.MessageList ? `seq-${message.sequence}` : undefined}
      data-id={message.ID}
      data-time={dayjs.unix(message.time).format('HH:mm:ss')}
      data-header={hasUserInfo}
      data-status={message.status}
      className={styles.row}
    >
      {hasUserInfo && <UserInfo message={message} onClick={jump} />}
      {reply && <ReplyMessage reply={reply} />}
      {Body && <Body {...body} />}
      {origin === MessageOrigin.MessageList && hasReactions && <EmojiList target={body} />}
      {origin === MessageOrigin.ToDoModal && <div className={styles.cover} />}
    </ActionRow>
  )
}
