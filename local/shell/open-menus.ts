import { createEvent } from './event.ts'
import type { Menu, MenuItem } from './menu.ts'

export interface OpenMenu {
  readonly menu: Menu
  /** Absent for a menu of the tray. */
  readonly window?: Electron.BaseWindow
  readonly closed?: () => void
}

/** The menus on screen: at most one, because opening a menu closes the one before. */
export const openMenus: OpenMenu[] = []

export function openMenu(menu: Menu, details: Omit<OpenMenu, 'menu'> = {}): void {
  for (const open of [...openMenus]) closeMenu(open)
  for (const item of menu.items) {
    const group = item.type === 'radio' ? menu.radioGroup(item) : []
    if (group[0] === item && !group.some((it) => it.checked)) item.checked = true
  }
  openMenus.push({ menu, ...details })
  menu.emit('menu-will-show', createEvent())
}

export function closeMenu(open: OpenMenu, beforeClosed?: () => void): void {
  openMenus.splice(openMenus.indexOf(open), 1)
  open.menu.emit('menu-will-close', createEvent())
  beforeClosed?.()
  open.closed?.()
}

/**
 * Clicks as a person would, through submenus by their labels: `clickItem(menu, 'File', 'Open')`.
 * Throws where a person would find nothing to click.
 */
export function clickItem(menu: Menu, ...labels: string[]): void {
  let item: MenuItem | undefined
  for (const label of labels) {
    const items: MenuItem[] = (item ? item.submenu : menu)?.items ?? []
    item = items.find((it) => it.label === label && it.visible && it.type !== 'separator')
    if (!item) {
      const visible = items.filter((it) => it.visible).map((it) => it.label || '—')
      throw new Error(`The menu shows no "${label}", but: ${visible.join(', ')}`)
    }
    if (!item.enabled) throw new Error(`The menu item "${label}" is disabled`)
  }
  if (!item || item.submenu) throw new Error(`"${labels.join('" > "')}" opens a submenu`)
  const clicked = item
  const open = openMenus.find((it) => it.menu === menu)
  if (open) closeMenu(open, () => clicked.click())
  else clicked.click()
}
