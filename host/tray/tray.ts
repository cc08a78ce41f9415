import { app, Menu, Tray } from 'electron'
import { TRAY_IPC_EVENTS } from '#common/ipc/tray'
import { env } from '../config/env'
import { isMacOs, isWindows } from '../config/system'
import { answer, tell } from '../ipc/answer'
import { logger } from '../logs/logger'
import { resource } from '../resources'
import type { Main } from '../startup/application'
import { setQuitWhenCloseMainWindow } from '../startup/quit-rules'
import { MessageBox } from '../windows/message-box'

/** Keeps the application at hand while its windows are hidden. */
export class AppTray {
  readonly #main: Main
  readonly #icon = new Tray(iconFile())
  #messageBox: MessageBox | undefined

  constructor(main: Main) {
    this.#main = main
    this.#icon.setToolTip(env.APP_NAME)
    const menu = Menu.buildFromTemplate([
      { label: `打开${env.APP_NAME}`, click: () => main.showMainWindow() },
      { type: 'separator' },
      { label: '退出', click: () => app.quit() },
    ])
    // A menu that belongs to the icon would take its left clicks on macOS.
    if (isMacOs()) this.#icon.on('right-click', () => this.#icon.popUpContextMenu(menu))
    else this.#icon.setContextMenu(menu)
    if (isMacOs() || isWindows()) this.#icon.on('click', () => this.#onClick())
    answer(TRAY_IPC_EVENTS.TOGGLE_ENABLE_QUIT_WHEN_CLOSE, (_caller, quits) =>
      setQuitWhenCloseMainWindow(quits),
    )
  }

  prepareMessageBox() {
    if (!this.#messageBox || this.#messageBox.destoryed) this.#messageBox = new MessageBox()
  }

  destroy() {
    this.#icon.destroy()
  }

  #onClick() {
    logger.info('menu click')
    const page = this.#main.$mainWin?.webContents
    if (page) tell(page, TRAY_IPC_EVENTS.ON_TRAY_ICON_CLICK, { type: 'showChannel' })
    this.#main.showMainWindow()
  }
}

function iconFile() {
  if (isWindows()) return resource('tray-icons', 'windows', 'icon.ico')
  return resource('tray-icons', isMacOs() ? 'darwin' : 'linux', 'icon.png')
}
