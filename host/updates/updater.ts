import { app } from 'electron'
import { MacUpdater, NsisUpdater } from 'electron-updater'
import type { Logger } from '../logs/logger'

/** Loads a new version as soon as a check finds it, and installs it when the application quits. */
export function createUpdater(url: string, log: Logger) {
  // There are no installers for Linux. The one for Windows is loaded there, and doesn't start.
  const updater = process.platform === 'darwin' ? new MacUpdater() : new NsisUpdater()
  updater.logger = log
  // What else it needs stands in a file: of the package, or in development of the repository.
  updater.forceDevUpdateConfig = !app.isPackaged
  updater.setFeedURL({ provider: 'generic', url })
  return updater
}
