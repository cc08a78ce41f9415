import { nativeImage, Tray } from 'electron'
import { env } from '../config/env'
import { isMacOs, isWindows } from '../config/system'
import { resource } from '../resources'

const BLINK_TIME = 500

/** The icon itself, which tells from afar whether notices wait. */
export class TrayIcon {
  readonly tray = new Tray(imageFile('icon'))
  #isMarked = false
  #blinks = false
  #timer: ReturnType<typeof setInterval> | undefined

  constructor() {
    this.tray.setToolTip(env.APP_NAME)
  }

  get enableTrayFlicker() {
    return this.#blinks
  }

  /** Icons that wait change to the new mode at once. */
  set enableTrayFlicker(blinks: boolean) {
    this.#blinks = blinks
    if (!this.#isMarked) return
    this.cancelBlinkTray()
    this.blinkTray()
  }

  blinkTray() {
    if (this.tray.isDestroyed() || this.#isMarked) return
    this.#isMarked = true
    if (!this.#blinks || isMacOs()) {
      this.tray.setImage(imageFile('icon_notify'))
      return
    }
    // Loaded once, for it may blink all day.
    const icon = nativeImage.createFromPath(imageFile('icon'))
    const empty = nativeImage.createEmpty()
    let isEmpty = false
    const blink = () => {
      isEmpty = !isEmpty
      this.tray.setImage(isEmpty ? empty : icon)
    }
    blink()
    this.#timer = setInterval(blink, BLINK_TIME)
  }

  cancelBlinkTray() {
    clearInterval(this.#timer)
    if (!this.#isMarked || this.tray.isDestroyed()) return
    this.#isMarked = false
    this.tray.setImage(imageFile('icon'))
  }

  /** Where the system shows titles. */
  showCount(count: number) {
    if (this.tray.isDestroyed()) return
    this.tray.setTitle(count > 99 ? '99+' : count > 0 ? String(count) : '')
  }

  destroy() {
    clearInterval(this.#timer)
    this.tray.destroy()
  }
}

function imageFile(name: 'icon' | 'icon_notify') {
  if (isWindows()) return resource('tray-icons', 'windows', `${name}.ico`)
  return resource('tray-icons', isMacOs() ? 'darwin' : 'linux', `${name}.png`)
}
