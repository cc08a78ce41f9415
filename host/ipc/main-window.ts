/*
 * Lets pages show, fade, pin and flash the main window, set the dock badge and quit the
 * application. Handlers look the window up on main at each call, because it may be missing or
 * replaced between calls. The flashing state also lives on main.
 */
import { app } from 'electron'
import { IPC_EVENT } from '#common/ipc/general'
import { logger } from '../logs/logger'
import { notification } from '../notices/notification'
import type { Main } from '../startup/application'
import { winRestoreManager } from '../windows/restore-marker'
import { answer } from './answer'
import { badgeText } from './badge-text'

/** What pages of any window ask of the main window and the application. */
export function answerMainWindowCalls(main: Main) {
  answer(IPC_EVENT.SHOW_MAIN_WINDOW, () => main.showMainWindow())
  answer(IPC_EVENT.MESSAGE_NOTIFICATION, (_caller, notice) =>
    notification(notice, () => main.afterClickNotify()),
  )
  answer(IPC_EVENT.MESSAGE_NOTIFICATION_CLICK, () => main.afterClickNotify())
  answer(IPC_EVENT.TOGGLE_MAIN_WINDOW_SHOW, (_caller, show) => {
    const { mainWindow } = main
    mainWindow?.setOpacity(show ? 1 : 0)
    if (!show) mainWindow?.minimize()
    else if (mainWindow) winRestoreManager.autoRestore(mainWindow)
  })
  answer(IPC_EVENT.SET_MAIN_WINDOW_TOP, () => {
    logger.info('set-top-window-设置')
    // A window that is already on top keeps the level it has.
    if (main.mainWindow?.isAlwaysOnTop()) return
    // On macOS the 2 lifts the window two layers above the pop-up-menu level.
    main.mainWindow?.setAlwaysOnTop(true, 'pop-up-menu', 2)
  })
  answer(IPC_EVENT.CANCEL_MAIN_WINDOW_TOP, () => main.mainWindow?.setAlwaysOnTop(false))
  answer(IPC_EVENT.FLICKER_TASK, (_caller, flicker) => {
    // A repeated request changes nothing. Without a window the flag stays as it was, so the same
    // request still counts later.
    if (!main.mainWindow || flicker === main.isMainWindowFlicker) return
    logger.info('设置窗口闪烁', flicker)
    main.mainWindow.flashFrame(flicker)
    main.isMainWindowFlicker = flicker
  })
  answer(IPC_EVENT.SET_NOTIFY_DOT, (_caller, dot) => {
    logger.info(dot)
    // Electron has app.dock on macOS only; elsewhere the badge is skipped.
    app.dock?.setBadge(badgeText(dot))
  })
  answer(IPC_EVENT.FORCE_QUIT_APP, () => app.quit())
}
