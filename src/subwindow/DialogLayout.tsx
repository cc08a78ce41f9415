import type { ReactNode } from 'react'
import { Outlet } from 'react-router'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import styles from './DialogLayout.module.css'

/**
 * The frame of dialog-like windows: a bar to move the window by, with its close button, above the
 * given content or else the route's.
 */
export function DialogLayout({ children }: { children?: ReactNode }) {
  return (
    <div className={styles.dialog}>
      <header className={styles.bar}>
        <div className={styles.actions}>
          <IconButton label="关闭" onClick={() => api.closeWindow()}>
            <Icon type="close" size={18} />
          </IconButton>
        </div>
      </header>
      <main className={styles.content}>{children ?? <Outlet />}</main>
    </div>
  )
}
