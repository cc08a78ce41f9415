import { screen, type Tray } from 'electron'
import type { TrayListEntry } from '#common/ipc/tray'
import { isWindows } from '../config/system'
import { broadcast } from '../window-bus/window-broadcast'
import { MessageBox } from '../windows/message-box'
import { isInside, placePopup } from './popup-place'

const POLLING_TIME = 200
const DISMISS_DELAY = 300
const REFOCUS_TIME = 100

/** Opens the list of notices beside the icon, and closes it when the pointer has left both. */
export class TrayPopup {
  #isLeave = true
  #polling: ReturnType<typeof setInterval> | undefined
  #dismissal: ReturnType<typeof setTimeout> | undefined
  #window: MessageBox | undefined

  constructor(
    private readonly icon: Tray,
    private readonly hasNotices: () => boolean,
  ) {
    // Only there the icon tells of a pointer that rests on it.
    if (isWindows()) icon.on('mouse-move', () => this.#isLeave && this.#onEnterTray())
  }

  prepare() {
    if (this.#window && !this.#window.destoryed) return
    this.#window = new MessageBox(() => this.#resetMessageBoxBounds())
  }

  sendMessageListToRender(list: TrayListEntry[]) {
    broadcast.sendMessage(this.#window?.webContents, 'onMessageUpdate', list)
  }

  toggle() {
    if (this.#isLeave) this.#onEnterTray()
    else this.#onLeaveTray()
  }

  hideMessageBox() {
    this.#isLeave = true
    clearInterval(this.#polling)
    clearTimeout(this.#dismissal)
    if (!this.#window?.isWindowOpen) return
    this.#window.hide()
    this.#window.window.setAlwaysOnTop(false)
  }

  #onEnterTray() {
    this.#isLeave = false
    clearTimeout(this.#dismissal)
    this.#showMessageBox()
    if (!isWindows()) return
    clearInterval(this.#polling)
    this.#polling = setInterval(() => this.#checkMouseLeaveTray(), POLLING_TIME)
  }

  #onLeaveTray() {
    this.#isLeave = true
    clearInterval(this.#polling)
    clearTimeout(this.#dismissal)
    this.#dismissal = setTimeout(() => this.hideMessageBox(), DISMISS_DELAY)
  }

  #checkMouseLeaveTray() {
    const pointer = screen.getCursorScreenPoint()
    const icon = this.icon.getBounds()
    const popup = this.#window?.isWindowOpen ? this.#window.window.getBounds() : icon
    if (!isInside(pointer, icon, popup)) this.#onLeaveTray()
  }

  async #showMessageBox() {
    const box = this.#window
    if (!box || box.destoryed || box.isWindowOpen || !this.hasNotices()) return
    this.#resetMessageBoxBounds()
    box.window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true })
    await box.show()
    setTimeout(() => {
      if (!box.isWindowOpen) return
      box.focus()
      box.window.once('blur', () => this.hideMessageBox())
    }, REFOCUS_TIME)
  }

  #resetMessageBoxBounds() {
    const window = this.#window?.window
    if (!window || this.icon.isDestroyed()) return
    const icon = this.icon.getBounds()
    const { workArea } = screen.getDisplayNearestPoint(icon)
    const { x, y } = placePopup(window.getBounds(), icon, workArea)
    window.setAlwaysOnTop(true, 'pop-up-menu')
    window.setPosition(x, y)
  }
}
