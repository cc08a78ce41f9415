import { Icon } from '../components/Icon/Icon'
import type { ChatListMessage } from './chat-list-message'
import { messageListPort } from './message-list-port'
import styles from './SystemLine.module.css'

/** Refusals that the same words would meet again. */
const FAIL_ERR_LIST = [10101, 10102, 10137, 80001]

/** Says below a message why it was not sent. */
export function FailHint({ message }: { message: ChatListMessage }) {
  return (
    <div className={styles.failure}>
      <Icon type="toast-hint" size={14} />
      {message.errorReason || '发送失败'}
      {!FAIL_ERR_LIST.includes(message.errorCode ?? 0) && (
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
