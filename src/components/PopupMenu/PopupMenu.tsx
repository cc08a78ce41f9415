import { type ComponentProps, type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { Popup, type PopupPlace } from '../Popup/Popup'
import { Spinner } from '../Spinner/Spinner'
import { focusFirst, MenuEntries, type MenuEntry, walkEntries } from './MenuEntries'
import styles from './PopupMenu.module.css'

interface PopupMenuProps extends Pick<ComponentProps<typeof Popup>, 'button'> {
  id?: string
  at: PopupPlace
  label: string
  entries: readonly MenuEntry[]
  /** Stands there where there are none. */
  empty?: ReactNode
  /** Whether the entries are still to come. */
  isLoading?: boolean
  /** Of the list in it. */
  className?: string
  onClose: () => void
  onPointerLeave?: () => void
}

/** A menu at a place of its own. It lets clicks beside it through, which close it as well. */
export function PopupMenu(props: PopupMenuProps) {
  const { id, at, button, label, entries, empty, onClose, onPointerLeave } = props
  const { isLoading = false, className = '' } = props
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!isLoading) focusFirst(list.current)
  }, [isLoading])

  function walk(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'Escape' || event.key === 'Tab') {
      event.preventDefault()
      event.stopPropagation()
      onClose()
    } else walkEntries(event)
  }
  return (
    <Popup
      id={id}
      at={at}
      button={button}
      label={label}
      role="menu"
      aria-busy={isLoading}
      onClose={onClose}
      onKeyDown={walk}
      onPointerLeave={onPointerLeave}
      onContextMenu={(event) => {
        event.preventDefault()
        event.stopPropagation()
      }}
    >
      <div ref={list} className={`${styles.menu} ${className}`}>
        {isLoading ? (
          <div className={styles.waiting}>
            <Spinner />
          </div>
        ) : entries.length > 0 ? (
          <MenuEntries entries={entries} onClose={onClose} />
        ) : (
          empty
        )}
      </div>
    </Popup>
  )
}
