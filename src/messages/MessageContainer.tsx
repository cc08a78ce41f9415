import { memo, useEffect, useRef } from 'react'
import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { ErrorBoundary } from '../components/ErrorBoundary'
import { useService } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { useToday } from '../timing/useToday'
import type { ChatListMessage } from './chat-list-message'
import { FailHint } from './FailHint'
import { MessageRow } from './MessageRow'
import type { MessageBodyProps } from './message-bodies'
import { summaryOf } from './message-kinds'
import { MessageOrigin } from './message-origin'
import { getSystemHint } from './system-hint'
import { SystemLine } from './system-lines'

interface MessageContainerProps extends MessageBodyProps {
  /** Who is no member of the first-level channel only reads. */
  isLv2Visitor: boolean
}

/**
 * Every message is drawn through this, wherever it is shown. One that can't be drawn takes nothing
 * else away: its words stand in its place.
 */
export const MessageContainer = memo(function MessageContainer({
  isLv2Visitor: _,
  ...message
}: MessageContainerProps) {
  return (
    <ErrorBoundary subject={message.message} fallback={<PlainMessage {...message} />}>
      <Message {...message} />
    </ErrorBoundary>
  )
})

const PlainMessage = (props: MessageBodyProps) => (
  <ErrorBoundary subject={props.message} fallback={null}>
    <MessageRow
      {...props}
      message={{ ...toText(props.message, summaryOf(props.message)), cloudCustomData: '' }}
      hasUserInfo
    />
  </ErrorBoundary>
)

/** As a row, as a line that tells what happened, or as both. */
function Message(rest: MessageBodyProps) {
  const { message, origin } = rest
  useShowFailure(message)
  useToday()
  const isInList = origin === MessageOrigin.MessageList
  const hint = getSystemHint(message)
  if (hint?.bizType === EnumBizType.GroupNicknameRuleSetting && !message.isRevoked) {
    return (
      <>
        {hint.payloadText && (
          <MessageRow {...rest} message={toText(message, hint.payloadText)} hasUserInfo />
        )}
        {isInList && <SystemLine {...{ message, hint }} isBelowRow={Boolean(hint.payloadText)} />}
      </>
    )
  }
  const isLine = message.isRevoked ? origin !== MessageOrigin.TopPanel : hint
  if (isLine) return isInList && <SystemLine message={message} hint={hint} />
  return (
    <>
      <MessageRow {...rest} hasUserInfo={!isInList || message.hasUserInfo === true} />
      {isInList && message.status === 'fail' && <FailHint message={message} />}
    </>
  )
}

const toText = (message: ChatListMessage, text: string): ChatListMessage => ({
  ...message,
  type: TYPES.MSG_TEXT,
  payload: { text, atUserList: message.atUserList },
})

/** The user sees at once that his message was not sent. */
function useShowFailure({ status }: ChatListMessage) {
  const streams = useService(StreamServices)
  const last = useRef(status)
  useEffect(() => {
    if (status === 'fail' && last.current === 'unSend') {
      streams.getStream('CHAT_MESSAGE_SCROLL_TO_BOTTOM').next(undefined)
    }
    last.current = status
  }, [status, streams])
}
