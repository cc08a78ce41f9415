import { EventEmitter } from 'node:events'
import { application } from './application.ts'
import { createEvent } from './event.ts'
import { MenuItem, type MenuItemOptions } from './menu-item.ts'

type TemplateItem = MenuItemOptions | MenuItem

let applicationMenu: Menu | null = null

function isValid(item: TemplateItem): boolean {
  return item != null && ('label' in item || 'role' in item || item.type === 'separator')
}

/** Drops separators at the ends and all but the first of neighbouring ones. */
function withoutSpareSeparators(items: TemplateItem[]): TemplateItem[] {
  const isSeparator = (item?: TemplateItem) => item?.type === 'separator' && item.visible !== false
  return items
    .filter((item, index) => !(isSeparator(item) && isSeparator(items[index - 1])))
    .filter((item, index, all) => !isSeparator(item) || (index > 0 && index < all.length - 1))
}

export class Menu extends EventEmitter implements Pick<Electron.Menu, 'popup' | 'closePopup'> {
  readonly items: MenuItem[] = []

  static buildFromTemplate(template: TemplateItem[]): Menu {
    if (!Array.isArray(template)) {
      throw new TypeError('Invalid template for Menu: Menu template must be an array')
    }
    if (!template.every(isValid)) {
      throw new TypeError(
        'Invalid template for MenuItem: must have at least one of label, role or type',
      )
    }
    const menu = new Menu()
    for (const item of withoutSpareSeparators(template)) {
      menu.append(item instanceof MenuItem ? item : new MenuItem(item))
    }
    return menu
  }

  static setApplicationMenu(menu: Menu | null): void {
    if (menu !== null && !(menu instanceof Menu)) throw new TypeError('Invalid menu')
    applicationMenu = menu
  }

  static getApplicationMenu(): Menu | null {
    return applicationMenu
  }

  append(item: MenuItem): void {
    this.insert(this.items.length, item)
  }

  insert(position: number, item: MenuItem): void {
    if (!(item instanceof MenuItem)) throw new TypeError('Invalid item')
    if (position < 0 || position > this.items.length) {
      throw new RangeError(`Position ${position} is outside the menu`)
    }
    this.items.splice(position, 0, item)
    item.menu = this
  }

  getMenuItemById(id: string): MenuItem | null {
    for (const item of this.items) {
      const found = item.id === id ? item : item.submenu?.getMenuItemById(id)
      if (found) return found
    }
    return null
  }

  /** The radio items around the given one, as far as the next item of another kind. */
  radioGroup(member: MenuItem): MenuItem[] {
    const at = this.items.indexOf(member)
    const isOther = (item: MenuItem) => item.type !== 'radio'
    const before = this.items.slice(0, at).findLastIndex(isOther)
    const after = this.items.findIndex((item, index) => index > at && isOther(item))
    return this.items.slice(before + 1, after < 0 ? undefined : after)
  }

  popup(options: Electron.PopupOptions = {}): void {
    const window = options.window ?? application.focusedWindow() ?? application.windows()[0]
    if (!window) throw new Error('Cannot open Menu without a BaseWindow present')
    openMenu(this, { window, closed: options.callback })
  }

  closePopup(window?: Electron.BaseWindow): void {
    const open = openMenus.find((it) => it.menu === this)
    if (open && (!window || open.window === window)) closeMenu(open)
  }
}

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

function closeMenu(open: OpenMenu, beforeClosed?: () => void): void {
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
