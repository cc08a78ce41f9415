import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { Icon, type IconType } from '../Icon/Icon'
import styles from './PopupMenu.module.css'

export interface MenuEntry {
  key: string
  label: string
  icon?: IconType
  isDangerous?: boolean
  onClick: () => void
}

interface PopupMenuProps {
  /** Where it opens, in the window. It is moved until it is wholly in view. */
  at: { x: number; y: number }
  label: string
  entries: readonly MenuEntry[]
  onClose: () => void
}

const MARGIN = 8

const clamp = (start: number, size: number, room: number) =>
  Math.max(MARGIN, Math.min(start, room - size - MARGIN))

/** A menu at a place of its own. It lets clicks beside it through, which close it as well. */
export function PopupMenu({ at, label, entries, onClose }: PopupMenuProps) {
  const menu = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  useLayoutEffect(() => {
    const element = menu.current
    if (!element) return
    if (!element.matches(':popover-open')) element.showPopover()
    const { width, height } = element.getBoundingClientRect()
    element.style.left = `${clamp(at.x, width, innerWidth)}px`
    element.style.top = `${clamp(at.y, height, innerHeight)}px`
    element.querySelector('button')?.focus()
  }, [at.x, at.y])
  useEffect(() => {
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    const closeBeside = ({ target }: Event) => {
      if (!menu.current?.contains(target as Node)) close()
    }
    addEventListener('pointerdown', closeBeside, options)
    addEventListener('blur', () => close(), { signal: ended.signal })
    addEventListener('resize', () => close(), { signal: ended.signal })
    return () => ended.abort()
  }, [])

  function walk(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'Escape' || event.key === 'Tab') {
      event.preventDefault()
      event.stopPropagation()
      onClose()
    }
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!step) return
    event.preventDefault()
    const buttons = [...event.currentTarget.querySelectorAll('button')]
    const index = buttons.indexOf(document.activeElement as HTMLButtonElement)
    buttons.at((index + step) % buttons.length)?.focus()
  }

  return (
    <div
      ref={menu}
      popover="manual"
      role="menu"
      aria-label={label}
      tabIndex={-1}
      className={styles.menu}
      onKeyDown={walk}
    >
      {entries.map(({ key, label: text, icon, isDangerous, onClick }) => (
        <button
          key={key}
          type="button"
          role="menuitem"
          className={styles.entry}
          data-dangerous={isDangerous}
          onClick={(event) => {
            event.stopPropagation()
            onClose()
            onClick()
          }}
        >
          {text}
          {icon && <Icon type={icon} size={16} />}
        </button>
      ))}
    </div>
  )
}
