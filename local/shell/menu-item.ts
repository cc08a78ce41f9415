import { application } from './application.ts'
import { Menu } from './menu.ts'
import { findRole, runRole } from './menu-roles.ts'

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
