import type { MessageReply } from './custom-data'
import styles from './MessageRow.module.css'
import { messageListPort } from './message-list-port'
import { useIsQuoteRevoked } from './quoted-messages'
import { TextLine } from './text/TextLine'

/** The message that a reply answers. A click leads there. */
export function ReplyMessage({ reply }: { reply: MessageReply }) {
  const { channelNickname, nickName, summary = '', seq: sequence = 0 } = reply
  if (useIsQuoteRevoked(sequence)) return <div className={styles.quote}>原消息被撤回</div>
  return (
    <button type="button" className={styles.quote} onClick={() => messageListPort.jumpTo(sequence)}>
      <span className={styles.quoted}>{channelNickname || nickName}:</span>{' '}
      <TextLine text={summary} />
    </button>
  )
}
