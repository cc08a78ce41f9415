import { DialogLayout } from './DialogLayout'
import styles from './notice.module.css'

/** Sub-windows have no frame of the system: without this, one whose app failed could not be closed. */
export function FailedApp() {
  return (
    <DialogLayout>
      <p role="alert" className={styles.notice}>
        窗口出现错误，请关闭后重试
      </p>
    </DialogLayout>
  )
}
