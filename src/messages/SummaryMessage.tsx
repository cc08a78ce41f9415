import styles from './MessageRow.module.css'
import type { MessageBodyProps } from './message-bodies'
import { summaryOf } from './summary'

/** A message in words, where there is nothing better to show of it. */
export function SummaryMessage({ message }: MessageBodyProps) {
  return <div className={styles.summary}>{summaryOf(message)}</div>
}
