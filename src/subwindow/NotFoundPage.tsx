/*
 * Shows a fixed "Not Found" notice within the dialog layout.
 */
import { DialogLayout } from './DialogLayout'
import styles from './notice.module.css'

export default function NotFoundPage() {
  return (
    <DialogLayout>
      <p className={styles.notice}>Not Found</p>
    </DialogLayout>
  )
}
