/*
 * Shows a fixed "Not Found" notice as a bare paragraph.
 */
import styles from '../notice.module.css'

export default function NotFoundPage() {
  return <p className={styles.notice}>Not Found</p>
}
