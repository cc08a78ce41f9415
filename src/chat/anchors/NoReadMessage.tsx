import { Icon } from '../../components/Icon/Icon'
import { NO_READ_MESSAGE_NUM_MAX } from '../message-list'
import styles from './Anchors.module.css'

interface NoReadMessageProps {
  noReadNum: number
  /** Above the reader, or below him. */
  type: 'history' | 'new'
  handleEvent: () => void
}

/** How many new messages there are, and where. */
export function NoReadMessage({ noReadNum, type, handleEvent }: NoReadMessageProps) {
  const count = noReadNum > NO_READ_MESSAGE_NUM_MAX ? `${NO_READ_MESSAGE_NUM_MAX}+` : noReadNum
  return (
    <button
      type="button"
      className={styles.tip}
      aria-label={noReadNum > 0 ? undefined : '回到最新消息'}
      onClick={handleEvent}
    >
      {noReadNum > 0 && `${count}条新消息`}
      <Icon type={type === 'history' ? 'message_up' : 'message_down'} size={12} />
    </button>
  )
}
