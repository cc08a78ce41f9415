import type { MainWindow } from '../windows/main-window'

/** Looks for new versions for as long as the main window lives. No feed is read yet. */
export function autoUpdateInit(_mainWindow: MainWindow) {}
