import type { BrowserWindow } from 'electron'

/** Tells a restore that the host made from one by the user. */
class WinRestoreManager {
  isRestoreByAudo = false

  autoRestore(window: BrowserWindow) {
    // Without a restore to follow, the mark would stay for the user's next one.
    if (!window.isMinimized()) return
    this.isRestoreByAudo = true
    window.restore()
  }

  finishedRestore() {
    this.isRestoreByAudo = false
  }
}

export const winRestoreManager = new WinRestoreManager()
