import { app, Menu, type MenuItemConstructorOptions, screen } from 'electron'
import { TRAY_IPC_EVENTS, type TrayNotice } from '#common/ipc/tray'
import { env } from '../config/env'
import { isMacOs, isWindows } from '../config/system'
import { answer, tell } from '../ipc/answer'
import { logger } from '../logs/logger'
import { loginRecord } from '../signin/login-record'
import type { Main } from '../startup/application'
import { setQuitWhenCloseMainWindow } from '../startup/quit-rules'
import { showDeveloperTools } from '../windows/developer-tools'
import type { MainWindow } from '../windows/main-window'
import { knownNames, loadSecondChannelComplexBaseInfo } from './channel-names'
import { TrayIcon } from './tray-icon'
import { TrayMessage } from './tray-message'
import { TrayPopup } from './tray-popup'

const NOTIFICATION_SETTINGS = 4

/** Keeps the application at hand while its windows are hidden, with the messages that came. */
export class AppTray {
  readonly #main: Main
  readonly #icon = new TrayIcon()
  readonly #messages = new TrayMessage()
  readonly #popup = new TrayPopup(this.#icon.tray, () => this.getMessageList().length > 0)

  constructor(main: Main) {
    this.#main = main
    const { tray } = this.#icon
    const menu = Menu.buildFromTemplate(this.#menuItems())
    // A menu that belongs to the icon would take its left clicks on macOS.
    if (isMacOs()) tray.on('right-click', () => this.#openMenu(menu))
    else tray.setContextMenu(menu)
    tray.on('click', () => this.#onClick())
    loginRecord.on('userChange', () => this.clearAllMessage())
    this.#answerPages()
  }

  prepareMessageBox() {
    this.#popup.prepare()
  }

  /** Whoever looks at the window needs no list of what came meanwhile. */
  follow({ window }: MainWindow) {
    window.on('show', () => this.clearAllMessage()).on('restore', () => this.clearAllMessage())
  }

  getMessageList() {
    return this.#messages.displayMessageList
  }

  async pushTrayNotify(notice: TrayNotice) {
    const fid = String(notice.fid)
    const sid = String(notice.sid)
    const { firstChannelBaseInfo, secondChannelBaseInfo } = notice
    this.#icon.blinkTray()
    this.#messages.add(notice)
    const isNamed = firstChannelBaseInfo?.channelName && secondChannelBaseInfo?.channelName
    let names = isNamed ? {} : knownNames(fid, sid)
    if (!names) {
      this.#notifyMessageList()
      names = await loadSecondChannelComplexBaseInfo(fid, sid)
    }
    this.#messages.reveal(fid, sid, names)
    this.#notifyMessageList()
  }

  removeMsg(fid: number | string, sid?: number | string) {
    this.#messages.remove(String(fid), sid ? String(sid) : undefined)
    this.#notifyMessageList()
  }

  clearAllMessage() {
    this.#popup.hideMessageBox()
    if (this.#messages.size === 0) return
    this.#messages.clear()
    this.#notifyMessageList()
  }

  openChannel({ fid, sid }: { fid: number; sid: number }) {
    this.#main.$mainWin?.routeAction({ type: 'gotoChannel', payload: { fid, sid } })
    this.#main.showMainWindow()
    this.clearAllMessage()
  }

  openSetting(settingContentType = NOTIFICATION_SETTINGS) {
    this.#main.$mainWin?.routeAction({ type: 'openSetting', payload: { settingContentType } })
    this.#main.showMainWindow()
  }

  destroy() {
    this.#icon.destroy()
  }

  #notifyMessageList() {
    if (this.#messages.size === 0) this.#icon.cancelBlinkTray()
    this.#icon.showCount(this.#messages.unreadTotal)
    this.#popup.sendMessageListToRender(this.getMessageList())
  }

  #answerPages() {
    answer(TRAY_IPC_EVENTS.PUSH_TRAY_NOTIFY, (_caller, notice) => this.pushTrayNotify(notice))
    answer(TRAY_IPC_EVENTS.GET_MESSAGE_LIST, () => this.getMessageList())
    answer(TRAY_IPC_EVENTS.OPEN_CHANNEL, (_caller, channel) => this.openChannel(channel))
    answer(TRAY_IPC_EVENTS.CLEAR_ALL_MESSAGE, () => this.clearAllMessage())
    answer(TRAY_IPC_EVENTS.OPEN_SETTING, (_caller, page) => this.openSetting(page))
    answer(TRAY_IPC_EVENTS.REMOVE_MSG, (_caller, fid, sid) => this.removeMsg(fid, sid))
    answer(TRAY_IPC_EVENTS.GET_CONFIG, () => ({
      enableTrayFlicker: this.#icon.enableTrayFlicker,
    }))
    answer(TRAY_IPC_EVENTS.TOGGLE_TRAY_FLICKER, (_caller, blinks) => {
      this.#icon.enableTrayFlicker = blinks
    })
    answer(TRAY_IPC_EVENTS.TOGGLE_ENABLE_QUIT_WHEN_CLOSE, (_caller, quits) =>
      setQuitWhenCloseMainWindow(quits),
    )
  }

  #menuItems(): MenuItemConstructorOptions[] {
    return [
      { label: `打开${env.APP_NAME}`, click: () => this.#main.showMainWindow() },
      { label: '设置', click: () => this.openSetting() },
      { type: 'separator' },
      { label: '退出', click: () => app.quit() },
      ...(env.ENV === 'master' ? [] : [{ label: '开发者工具', click: () => this.#openTools() }]),
    ]
  }

  #openTools() {
    if (this.#main.$mainWin) showDeveloperTools(this.#main.$mainWin)
  }

  /** On Linux a click means nothing, nor does one on Windows while notices wait. */
  #onClick() {
    logger.info('menu click')
    const hasNotices = this.#messages.size > 0
    if (isMacOs() && hasNotices) this.#popup.toggle()
    if (hasNotices || !(isMacOs() || isWindows())) return
    const page = this.#main.$mainWin?.webContents
    if (page) tell(page, TRAY_IPC_EVENTS.ON_TRAY_ICON_CLICK, { type: 'showChannel' })
    this.#main.showMainWindow()
  }

  /** The menu would else lead away from the workspace where it was opened. */
  #openMenu(menu: Menu) {
    const { mainWindow } = this.#main
    if (mainWindow) {
      const wasOnAll = mainWindow.isVisibleOnAllWorkspaces()
      const pointer = screen.getDisplayNearestPoint(screen.getCursorScreenPoint())
      mainWindow.setVisibleOnAllWorkspaces(true, {
        visibleOnFullScreen: true,
        skipTransformProcessType:
          pointer.id === screen.getDisplayMatching(mainWindow.getBounds()).id,
      })
      menu.once('menu-will-close', () => {
        if (!mainWindow.isDestroyed()) mainWindow.setVisibleOnAllWorkspaces(wasOnAll)
      })
    }
    this.#icon.tray.popUpContextMenu(menu)
  }
}
