import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useDebounceFn } from '../../timing/useDebounceFn'
import { Badge } from '../Badge/Badge'
import { Icon, type IconType } from '../Icon/Icon'
import { clamp } from '../Popup/Popup'
import styles from './PopupMenu.module.css'

export interface MenuEntry {
  key: string
  label: string
  icon?: IconType
  /** Stands small behind the label. */
  note?: string
  /** Shown when the pointer rests on the entry. */
  hint?: string
  /** Has a red dot. */
  hasNews?: boolean
  isDangerous?: boolean
  isDisabled?: boolean
  /** For what can be chosen, in any number or one of several. */
  isChecked?: boolean
  choice?: 'any' | 'one'
  /** The menu is still needed after the click. */
  staysOpen?: boolean
  /** A line follows it. */
  endsGroup?: boolean
  onClick?: () => void
  /** Stands under it and belongs to it. */
  below?: ReactNode
  /** They open beside it. */
  entries?: readonly MenuEntry[]
}

interface MenuEntriesProps {
  entries: readonly MenuEntry[]
  onClose: () => void
}

/** The way into an open list may lead over the next entries. */
const ON_THE_WAY = 300

const ROLES = { any: 'menuitemcheckbox', one: 'menuitemradio' } as const

export function MenuEntries({ entries, onClose }: MenuEntriesProps) {
  const [open, setOpen] = useState<{ key: string; byKey: boolean }>()
  const openLater = useDebounceFn(setOpen, ON_THE_WAY)

  function point({ key, entries: further }: MenuEntry) {
    const next = open?.key === key ? open : further && { key, byKey: false }
    if (open) openLater(next)
    else setOpen(next)
  }

  function moveBetweenLists(event: KeyboardEvent, { key, entries: further }: MenuEntry) {
    if (event.key === 'ArrowRight' && further) setOpen({ key, byKey: true })
    else if (event.key === 'ArrowLeft' && open) {
      setOpen(undefined)
      event.currentTarget.querySelector('button')?.focus()
    } else return
    openLater.cancel()
    event.preventDefault()
    event.stopPropagation()
  }
  return entries.map((entry) => {
    const { key, choice, isChecked = false, entries: further } = entry
    const isOpen = open?.key === key && further !== undefined
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: its button has the role
      <div
        key={key}
        className={entry.endsGroup ? styles.last : undefined}
        onPointerEnter={() => point(entry)}
        // The way may also lead out of the menu and into the list from there.
        onPointerLeave={() => openLater.cancel()}
        onKeyDown={(event) => moveBetweenLists(event, entry)}
      >
        <button
          type="button"
          role={choice ? ROLES[choice] : 'menuitem'}
          {...(choice && { 'aria-checked': isChecked })}
          aria-haspopup={further && 'menu'}
          aria-expanded={further && isOpen}
          // It keeps the focus while it is changed.
          aria-disabled={entry.isDisabled}
          data-hint={entry.hint}
          className={styles.entry}
          data-dangerous={entry.isDangerous}
          // Entering is no choice: a list that scrolls brings it below a resting pointer.
          onPointerMove={({ currentTarget }) => currentTarget.focus({ preventScroll: true })}
          onClick={(event) => {
            event.stopPropagation()
            if (entry.isDisabled) return
            if (further) setOpen({ key, byKey: false })
            else if (!entry.staysOpen) onClose()
            entry.onClick?.()
          }}
        >
          {choice && <ChoiceMark {...entry} choice={choice} isChecked={isChecked} />}
          <span className={styles.label}>{entry.label}</span>
          {entry.note && <small className={styles.note}>{entry.note}</small>}
          {entry.hasNews && <Badge />}
          {entry.icon && <Icon type={entry.icon} size={16} />}
          {further && <Icon type="arrow-right" size={12} />}
        </button>
        {entry.below}
        {isOpen && <Submenu {...{ entries: further, label: entry.label, onClose }} {...open} />}
      </div>
    )
  })
}

function ChoiceMark({ choice, isChecked, isDisabled }: Pick<MenuEntry, 'isDisabled'> & Choice) {
  if (choice === 'one') return <Icon type={isChecked ? 'radio-checked' : 'radio'} size={16} />
  if (isDisabled) {
    return <Icon type={isChecked ? 'checkbox-disabled' : 'checkbox-disabled0'} size={16} />
  }
  return <Icon type={isChecked ? 'checkbox-checked' : 'checkbox'} size={16} />
}

type Choice = Required<Pick<MenuEntry, 'choice' | 'isChecked'>>

interface SubmenuProps extends MenuEntriesProps {
  label: string
  /** Whether it was opened with the keyboard, which goes on in it. */
  byKey: boolean
}

/** Beside its entry, on the side where the window has more room. */
function Submenu({ entries, label, byKey, onClose }: SubmenuProps) {
  const menu = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const element = menu.current
    const entry = element?.parentElement?.getBoundingClientRect()
    if (!element || !entry) return
    element.showPopover()
    const { width, height } = element.getBoundingClientRect()
    const isOnRight = entry.left + entry.width / 2 < innerWidth / 2
    element.style.left = `${isOnRight ? entry.right : entry.left - width}px`
    element.style.top = `${clamp(entry.top, height, innerHeight)}px`
    if (byKey) focusFirst(element)
  }, [byKey])
  return (
    <div ref={menu} popover="manual" role="menu" aria-label={label} className={styles.submenu}>
      <MenuEntries entries={entries} onClose={onClose} />
    </div>
  )
}

const CHOOSABLE = 'button:not([aria-disabled="true"])'

export const focusFirst = (list: HTMLElement | null) =>
  list?.querySelector<HTMLElement>(CHOOSABLE)?.focus()

/** Leads up and down through the entries of the list that has the focus. */
export function walkEntries(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  const list = document.activeElement?.closest('[role=menu]')
  if (!step || !list) return
  event.preventDefault()
  const current = document.activeElement as HTMLElement
  const buttons = [...list.querySelectorAll<HTMLElement>('button')].filter(
    (button) =>
      button.closest('[role=menu]') === list && (button === current || button.matches(CHOOSABLE)),
  )
  const index = buttons.indexOf(current)
  buttons.at((index + step) % buttons.length)?.focus()
}
