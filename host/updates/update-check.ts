import { setTimeout as wait } from 'node:timers/promises'
import { once, random } from 'es-toolkit'
import { IPC_EVENT } from '#common/ipc/general'
import { UPDATES } from '#common/ipc/updates'
import { env } from '../config/env'
import { answer, tell } from '../ipc/answer'
import { createLogger } from '../logs/logger'
import { setAppCanQuit } from '../startup/quit-rules'
import { getLocalData } from '../store/local-data'
import type { MainWindow } from '../windows/main-window'
import { everyDay } from './daily'

const log = createLogger({ logCategory: 'autoUpdate' })

/** What people do until then still reaches the servers. */
const INSTALL_DELAY = 3000

/** Looks for new versions for as long as the main window lives. */
export function autoUpdateInit(mainWindow: MainWindow) {
  let isDownloaded = false
  let isInstalling = false

  const openUpdater = once(async () => {
    // Loading it takes time that the start needs for the window.
    const { createUpdater } = await import('./updater')
    const page = mainWindow.webContents
    return createUpdater(env.UPDATE_URL, log)
      .on('error', (error) => {
        log.error('检查更新失败', error)
        if (isInstalling) setAppCanQuit(false)
        isInstalling = false
      })
      .on('update-available', (info) => {
        log.info('检查到有更新，开始下载新版本', info)
        tell(page, UPDATES.UPDATE_FOUND, { info })
      })
      .on('update-not-available', () => tell(page, UPDATES.UPDATE_NOT_FOUND, {}))
      .on('download-progress', (progress) => log.info('download-progress', progress))
      .on('update-downloaded', (update) => {
        log.info('下载完毕！提示安装更新', update)
        isDownloaded = true
        tell(page, UPDATES.UPDATE_DOWNLOADED, update)
      })
  })

  async function check() {
    const updater = await openUpdater()
    // Its "error" event tells of a failure as well.
    const found = await updater.checkForUpdates().catch(() => null)
    await found?.downloadPromise?.catch(() => {})
  }

  async function install() {
    if (isInstalling) return
    isInstalling = true
    await wait(INSTALL_DELAY)
    // On macOS the installation closes all windows before the application hears that it quits.
    await mainWindow.saveLastChanges()
    setAppCanQuit(true)
    const updater = await openUpdater()
    updater.quitAndInstall()
  }

  answer(IPC_EVENT.CONFIRM_UPDATE, () => {
    if (!isDownloaded) throw new Error('No new version is there to install')
    log.info('确认更新操作', lastUpdater())
    install()
  })
  // A page that was loaded again knows nothing of what an earlier check has found.
  mainWindow.on('onRenderReady', check)
  const stop = everyDay(env.UPDATE_TIME, async () => {
    // Not all clients at the same moment.
    await wait(random(0, 1000))
    check()
  })
  mainWindow.window.once('closed', stop)
}

/** Only for the log, so that a broken file can't be in the way. */
function lastUpdater() {
  try {
    return JSON.stringify(getLocalData('updater'))
  } catch (error) {
    return error
  }
}
