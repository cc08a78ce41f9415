import type { ReactNode } from 'react'
import { Icon, type IconType } from '../Icon/Icon'
import styles from './DialogPages.module.css'

interface PageEntry {
  key: string | number
  title: string
  icon?: IconType
  /** Stands by itself at the menu's end. */
  isDangerous?: boolean
}

interface DialogPagesProps<Entry extends PageEntry> {
  /** Names the menu for assistive tools. */
  label: string
  entries: readonly Entry[]
  current: PageEntry['key']
  onChoose: (entry: Entry) => void
  /** Pixels, where the window is high enough. */
  height: number
  /** What stands under the menu. */
  below?: ReactNode
  /** The current page, which begins anew whenever it is chosen. */
  children: ReactNode
}

/** What a dialog of several pages shows: their menu, and beside it one of them. */
export function DialogPages<Entry extends PageEntry>({
  label,
  entries,
  current,
  onChoose,
  height,
  below,
  children,
}: DialogPagesProps<Entry>) {
  const highest = 'calc(100vh - 2 * var(--dialog-bar-height))'
  return (
    <div className={styles.pages} style={{ height: `min(${height}px, ${highest})` }}>
      <nav className={styles.menu} aria-label={label}>
        {entries.map((entry) => (
          <button
            key={entry.key}
            type="button"
            className={styles.entry}
            data-dangerous={entry.isDangerous}
            aria-current={entry.key === current && 'page'}
            onClick={() => onChoose(entry)}
          >
            {entry.icon && <Icon type={entry.icon} />}
            {entry.title}
          </button>
        ))}
        {below}
      </nav>
      <div key={current} className={styles.page}>
        {children}
      </div>
    </div>
  )
}
