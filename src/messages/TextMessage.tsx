import styles from './MessageRow.module.css'
import type { MessageBodyProps } from './message-bodies'

export function TextMessage({ message }: MessageBodyProps) {
  return <div className={styles.text}>{message.payload?.text}</div>
}
