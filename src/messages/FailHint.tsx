import { Icon } from '../components/Icon/Icon'
import type { ChatListMessage } from './chat-list-message'
import styles from './SystemLine.module.css'

/** Says below a message why it was not sent. */
export function FailHint({ message }: { message: ChatListMessage }) {
  return (
    <div className={styles.failure}>
      <Icon type="toast-hint" size={14} />
      {message.errorReason || '发送失败'}
    </div>
  )
}
