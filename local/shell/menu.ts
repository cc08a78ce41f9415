import { EventEmitter } from 'node:events'
import { application } from './application.ts'
import { findRole, runRole } from './menu-roles.ts'
import { closeMenu, openMenu, openMenus } from './open-menus.ts'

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

let lastCommandId = 0

export interface MenuItemOptions extends Omit<Electron.MenuItemConstructorOptions, 'submenu'> {
  submenu?: Electron.MenuItemConstructorOptions['submenu'] | Menu
}

const TYPES = ['normal', 'separator', 'submenu', 'checkbox', 'radio']

export class MenuItem
  implements
    Pick<
      Electron.MenuItem,
      | 'id'
      | 'type'
      | 'role'
      | 'label'
      | 'sublabel'
      | 'toolTip'
      | 'icon'
      | 'accelerator'
      | 'registerAccelerator'
      | 'enabled'
      | 'visible'
      | 'checked'
      | 'commandId'
      | 'click'
    >
{
  readonly commandId = ++lastCommandId
  readonly type: Electron.MenuItem['type']
  readonly role: Electron.MenuItem['role']
  readonly submenu: Menu | undefined
  readonly accelerator: string | null
  readonly registerAccelerator: boolean
  readonly icon: Electron.MenuItem['icon']
  readonly id: string
  label: string
  sublabel: string
  toolTip: string
  enabled: boolean
  visible: boolean
  /** The menu that holds this item, once it has been added to one. */
  menu: Menu | null = null
  readonly #click: MenuItemOptions['click']
  #checked: boolean

  constructor(options: MenuItemOptions) {
    const role = findRole(options.role)
    const submenu = options.submenu ?? role?.submenu
    this.submenu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : (submenu as Menu)
    this.type = options.type ?? (this.submenu ? 'submenu' : 'normal')
    if (!TYPES.includes(this.type)) throw new Error(`Unknown menu item type: ${this.type}`)
    if (this.type === 'submenu' && !(this.submenu instanceof Menu)) {
      throw new Error('Invalid submenu')
    }
    this.role = options.role as Electron.MenuItem['role']
    this.id = options.id ?? ''
    this.label = options.label ?? role?.label ?? ''
    this.sublabel = options.sublabel ?? ''
    this.toolTip = options.toolTip ?? ''
    this.icon = options.icon
    this.accelerator = options.accelerator ?? role?.accelerator ?? null
    this.registerAccelerator = options.registerAccelerator ?? true
    this.enabled = options.enabled ?? true
    this.visible = options.visible ?? true
    this.#checked = options.checked ?? false
    this.#click = options.click
  }

  get checked(): boolean {
    return this.#checked
  }

  /** Setting a radio item always selects it, whatever the value, and clears its neighbours. */
  set checked(checked: boolean) {
    if (this.type !== 'radio') {
      this.#checked = checked
      return
    }
    for (const item of this.menu?.radioGroup(this) ?? []) item.#checked = false
    this.#checked = true
  }

  click = (
    event: Electron.KeyboardEvent = {},
    window: Electron.BrowserWindow | null = application.focusedWindow(),
  ): void => {
    if (this.type === 'checkbox' || this.type === 'radio') this.checked = !this.checked
    if (runRole(findRole(this.role), window)) return
    this.#click?.(this as unknown as Electron.MenuItem, window ?? undefined, event)
  }
}
