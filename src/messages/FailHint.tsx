import { Icon } from '../components/Icon/Icon'
import type { ChatListMessage } from './chat-list-message'
import { mayTryAgain } from './may-try-again'
import { messageListPort } from './message-list-port'
import styles from './SystemLine.module.css'

/** Says below a message why it was not sent. */
export function FailHint({ message }: { message: ChatListMessage }) {
  return (
    <div className={styles.failure}>
      <Icon type="toast-hint" size={14} />
      {message.errorReason || '发送失败'}
      {mayTryAgain(message) && (
        <button
          type="button"
          className={styles.action}
          onClick={() => messageListPort.resend(message.ID)}
        >
          点击重试
        </button>
      )}
    </div>
  )
}
