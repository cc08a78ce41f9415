import { app, dialog, screen } from 'electron'
import { withTimeout } from 'es-toolkit'
import { MAIN_WINDOW_EVENT, type MainWindowChange } from '#common/ipc/window'
import type { RouteAction } from '#common/ipc/window-bus'
import { tell } from '../ipc/answer'
import { logger } from '../logs/logger'
import { quitWhenCloseMainWindow } from '../startup/quit-rules'
import { broadcast } from '../window-bus/window-broadcast'
import { BaseWindow } from './base-window'
import { getWindowSize } from './main-window-size'
import { winRestoreManager } from './restore-marker'

const LONGEST_SAVING = 3000

export class MainWindow extends BaseWindow {
  readonly whenShown = this.show()
  #isPageReady = false
  /** What the window itself doesn't tell while it is minimised. */
  #isMaximised = false

  constructor() {
    const { size, scaleFactor } = screen.getPrimaryDisplay()
    logger.info('primaryDisplay', size.width, size.height, scaleFactor)
    const { width, height } = getWindowSize(size)
    super('mainWindow', {
      name: 'mainWindow',
      width,
      height,
      minWidth: width,
      minHeight: height,
      trafficLightPosition: { x: 10, y: 12 },
      backgroundColor: '#141618',
      hideWindowWhenClose: true,
    })
    this.on('onClose', () => {
      if (quitWhenCloseMainWindow()) app.quit()
    })
    this.#reportChanges()
    this.#watchResponses()
  }

  async routeAction(action: RouteAction) {
    if (await this.whenRenderReady())
      broadcast.sendMessage(this.webContents, 'onRouteAction', action)
  }

  /** The page writes what its user did last. One that hangs can't keep the application open. */
  async saveLastChanges() {
    if (!this.#isPageReady || this.destoryed) return
    const save = () => broadcast.invoke(this.webContents, 'onBeforeQuit', {})
    await withTimeout(save, LONGEST_SAVING).catch((error) =>
      logger.error('The last changes', error),
    )
  }

  override onRenderReady() {
    super.onRenderReady()
    this.#isPageReady = true
    const { window } = this
    tell(this.webContents, MAIN_WINDOW_EVENT.STATE, {
      isVisible: window.isVisible(),
      isMinimised: window.isMinimized(),
      isMaximised: this.#isMaximised,
      isFocused: window.isFocused(),
      isOnTop: window.isAlwaysOnTop(),
    })
  }

  #reportChanges() {
    const report = (change: MainWindowChange) => tell(this.webContents, change, true)
    this.window
      .on('maximize', () => {
        this.#isMaximised = true
        report(MAIN_WINDOW_EVENT.MAXIMISED)
      })
      .on('unmaximize', () => {
        this.#isMaximised = false
        report(MAIN_WINDOW_EVENT.UNMAXIMISED)
      })
      .on('minimize', () => report(MAIN_WINDOW_EVENT.MINIMISED))
      .on('focus', () => report(MAIN_WINDOW_EVENT.FOCUSED))
      .on('blur', () => report(MAIN_WINDOW_EVENT.BLURRED))
      .on('hide', () => report(MAIN_WINDOW_EVENT.HIDDEN))
      .on('show', () => report(MAIN_WINDOW_EVENT.SHOWN))
      .on('restore', () => {
        logger.info('MainWindow restored')
        if (winRestoreManager.isRestoreByAudo) winRestoreManager.finishedRestore()
        else report(MAIN_WINDOW_EVENT.RESTORED_BY_USER)
        report(MAIN_WINDOW_EVENT.SHOWN)
      })
  }

  #watchResponses() {
    this.window.once('unresponsive', async () => {
      logger.info('App Unresponsive')
      const { response } = await dialog.showMessageBox({
        type: 'info',
        title: '频道未响应',
        message: '频道已失去响应, 您可以进行如下操作',
        buttons: ['重载', '关闭'],
      })
      if (response === 1) return app.quit()
      // A page that hangs can't be left for another. Once its process has ended, it is loaded anew.
      this.endHungPage()
      this.#watchResponses()
    })
  }
}
