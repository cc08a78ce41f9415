import { EventEmitter } from 'node:events'
import { application } from './application.ts'
import type { Menu } from './menu.ts'
import { NativeImage } from './native-image.ts'
import { openMenu, openMenus } from './open-menus.ts'
import { placePointer, screen } from './screen.ts'

const ICON_SIZE = 24

/** The icons that are in the tray now, the oldest first. */
export const trays: Tray[] = []

function loadImage(image: NativeImage | string): NativeImage {
  if (typeof image !== 'string') return image
  const loaded = NativeImage.createFromPath(image)
  if (loaded.isEmpty()) throw new Error(`Failed to load image from path '${image}'`)
  return loaded
}

export class Tray
  extends EventEmitter
  implements
    Pick<
      Electron.Tray,
      | 'setToolTip'
      | 'setTitle'
      | 'getTitle'
      | 'getBounds'
      | 'closeContextMenu'
      | 'setIgnoreDoubleClickEvents'
      | 'getIgnoreDoubleClickEvents'
      | 'destroy'
      | 'isDestroyed'
    >
{
  image: NativeImage
  toolTip = ''
  contextMenu: Menu | null = null
  #title = ''
  #ignoresDoubleClicks = false

  constructor(image: NativeImage | string) {
    super()
    if (!application.isReady()) throw new Error('Cannot create Tray before app is ready')
    this.image = loadImage(image)
    trays.push(this)
  }

  setImage(image: NativeImage | string): void {
    this.#requireAlive()
    this.image = loadImage(image)
  }

  setToolTip(toolTip: string): void {
    this.#requireAlive()
    this.toolTip = toolTip
  }

  /** Electron shows titles on macOS only; here every system keeps them, so that a test can look. */
  setTitle(title: string): void {
    this.#requireAlive()
    this.#title = title
  }

  getTitle(): string {
    this.#requireAlive()
    return this.#title
  }

  setContextMenu(menu: Menu | null): void {
    this.#requireAlive()
    this.contextMenu = menu
  }

  popUpContextMenu(menu?: Menu): void {
    this.#requireAlive()
    const shown = menu ?? this.contextMenu
    if (shown) openMenu(shown)
  }

  closeContextMenu(): void {
    this.#requireAlive()
    for (const { menu, window } of [...openMenus]) if (!window) menu.closePopup()
  }

  setIgnoreDoubleClickEvents(ignore: boolean): void {
    this.#requireAlive()
    this.#ignoresDoubleClicks = ignore
  }

  getIgnoreDoubleClickEvents(): boolean {
    this.#requireAlive()
    return this.#ignoresDoubleClicks
  }

  /** A place in the lower right corner of the primary display, the first icon rightmost. */
  getBounds(): Electron.Rectangle {
    this.#requireAlive()
    const { x, y, width, height } = screen.getPrimaryDisplay().bounds
    return {
      x: x + width - ICON_SIZE * (trays.indexOf(this) + 1),
      y: y + height - ICON_SIZE,
      width: ICON_SIZE,
      height: ICON_SIZE,
    }
  }

  destroy(): void {
    if (this.isDestroyed()) return
    trays.splice(trays.indexOf(this), 1)
    this.contextMenu = null
  }

  isDestroyed(): boolean {
    return !trays.includes(this)
  }

  #requireAlive(): void {
    if (this.isDestroyed()) throw new Error('Tray is destroyed')
  }
}

type Gesture =
  'click' | 'right-click' | 'double-click' | 'mouse-enter' | 'mouse-move' | 'mouse-leave'

/**
 * Moves the pointer to the icon (or off it) and does there what a person would, with the details
 * Electron gives. A right click opens the icon's own menu, where it has one, and then is no event.
 */
export function useTray(tray: Tray, gesture: Gesture): void {
  const bounds = tray.getBounds()
  const centre = { x: bounds.x + bounds.width / 2, y: bounds.y + bounds.height / 2 }
  placePointer(gesture === 'mouse-leave' ? { x: bounds.x - 1, y: bounds.y - 1 } : centre)
  if (gesture === 'right-click' && tray.contextMenu) tray.popUpContextMenu()
  else if (gesture === 'click') tray.emit(gesture, {}, bounds, centre)
  else if (gesture.startsWith('mouse-')) tray.emit(gesture, {}, centre)
  else tray.emit(gesture, {}, bounds)
}
