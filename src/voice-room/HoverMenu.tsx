import type { ReactNode } from 'react'
import { HoverPopup } from '../components/HoverPopup'
import { MenuEntries, type MenuEntry, walkEntries } from '../components/PopupMenu/MenuEntries'
import styles from './HoverMenu.module.css'

interface HoverMenuProps {
  label: string
  entries: readonly MenuEntry[]
  /** The button that it belongs to. */
  children: ReactNode
}

export const HoverMenu = ({ label, entries, children }: HoverMenuProps) => (
  <HoverPopup
    className={styles.place}
    hideAfter={300}
    popup={(close) => (
      <div className={styles.popup}>
        <div
          role="menu"
          aria-label={label}
          tabIndex={-1}
          className={styles.menu}
          onKeyDown={walkEntries}
        >
          <MenuEntries entries={entries} onClose={close} />
        </div>
      </div>
    )}
  >
    {children}
  </HoverPopup>
)
