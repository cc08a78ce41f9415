import { app, dialog, session, systemPreferences } from 'electron'
import { once } from 'es-toolkit'
import { PAGE_NEEDS } from '#common/ipc/page-needs'
import { getVersion } from '../config/application'
import { env } from '../config/env'
import { readStartSettings } from '../config/start-settings'
import { isMacOs, isWindows } from '../config/system'
import { thisStart } from '../config/this-start'
import { deferred } from '../deferred'
import { sharedConfig } from '../device/shared-config'
import { loadEngine } from '../engines/load'
import { registeShortcutService } from '../input/input-hook'
import { answer } from '../ipc/answer'
import { registerBridgeServices } from '../ipc/bridge-services'
import { answerComputerCalls } from '../ipc/computer'
import { answerMainWindowCalls } from '../ipc/main-window'
import { takePageReports } from '../ipc/reports'
import { answerSignInCalls } from '../ipc/sign-in'
import { answerSubWindowCalls } from '../ipc/sub-windows'
import { answerWindowControls } from '../ipc/window-controls'
import { schemeHandler } from '../links/scheme-handler'
import { startCrashDumps } from '../logs/crash-dumps'
import { flushLogsSync } from '../logs/log-files'
import { logger } from '../logs/logger'
import { ScreenCapture } from '../screenshots/screen-capture'
import { loginRecord } from '../signin/login-record'
import { LoginWindow } from '../signin/login-window'
import { clearPlatformCache } from '../signin/platform-cache'
import { signIn } from '../signin/sign-in'
import { checkUserData } from '../store/data-folders'
import { AppTray } from '../tray/tray'
import { autoUpdateInit } from '../updates/update-check'
import { broadcast } from '../window-bus/window-broadcast'
import { CreateChannelDialog, type CreateChannelParams } from '../windows/create-channel-dialog'
import { openDeveloperToolsByKey } from '../windows/developer-tools'
import { MainWindow } from '../windows/main-window'
import { openWindows } from '../windows/open-windows'
import { servePages } from '../windows/pages'
import { limitPermissions, withholdCertificates } from '../windows/permissions'
import { winRestoreManager } from '../windows/restore-marker'
import { interceptRequest } from '../windows/web-requests'
import { loadEngineBridges } from './engine-bridges'
import { holdQuit, lastTasks } from './hold-quit'
import { appCanQuit, setAppCanQuit } from './quit-rules'
import { getCMDArgs, routeStart } from './start-arguments'

/** The running application with its windows. */
export class Main {
  static appInstance: Main | undefined

  $mainWin: MainWindow | undefined
  $login: LoginWindow | undefined
  $channelCreateDialog: CreateChannelDialog | undefined
  appTray: AppTray | undefined
  readonly screenshots = new ScreenCapture()
  isMainWindowFlicker = false
  sdkIsLoaded = false
  isInited: Promise<boolean> = Promise.resolve(false)

  /** Completes once the application is initialised, with false where another one runs already. */
  static run(): Promise<boolean> {
    Main.appInstance = new Main()
    return Main.appInstance.init()
  }

  get mainWindow() {
    return this.$mainWin?.destoryed ? undefined : this.$mainWin?.window
  }

  whenInited() {
    return this.isInited
  }

  async init(): Promise<boolean> {
    let isOnlyInstance = false
    try {
      checkUserData()
      isOnlyInstance = app.requestSingleInstanceLock()
    } catch (error) {
      // Nor could it be logged.
      dialog.showErrorBox('数据文件夹无法写入', String(error))
      app.exit(1)
      return false
    }
    logger.info('当前版本:', getVersion())
    startCrashDumps()
    if (!isOnlyInstance) {
      logger.info('app not get lock')
      if (!app.isPackaged) console.log('The application is running already on this data folder.')
      flushLogsSync()
      app.exit()
      return false
    }
    const inited = deferred()
    this.isInited = inited.promise
    this.#followStarts()
    this.#answerPages()
    const openType = getCMDArgs('openType', thisStart.startArguments)
    sharedConfig.setIsOpenedByPCClient(openType === 'pcclient')

    await app.whenReady()
    answer(PAGE_NEEDS.GENERATE_AUTH, (_caller, input) => loadEngine('sign').generateAuth(input))
    logger.info('app ready')
    this.#followQuit()
    if (!app.isPackaged) openDeveloperToolsByKey()
    servePages()
    limitPermissions(session.defaultSession)
    withholdCertificates(app)
    interceptRequest(session.defaultSession)
    this.initialAllWindows()
    // The main window's page waits for it, the window doesn't.
    signIn.start()
    loginRecord.on('userChange', () => this.#leaveCreateChannelDialog())
    app.on('activate', () => {
      if (openWindows.size === 0) this.initialAllWindows()
      else this.showMainWindow()
    })
    if (isWindows()) this.#handleAfterReady()
    if (this.$mainWin) autoUpdateInit(this.$mainWin)
    // Only macOS asks, and the links of this start wait for the user's answer.
    await systemPreferences.askForMediaAccess?.('microphone')
    inited.resolve(true)
    logger.info('init ok')
    return true
  }

  createMainWindow(): MainWindow {
    if (this.$mainWin && !this.$mainWin.destoryed) return this.$mainWin
    this.$mainWin = new MainWindow()
    registeShortcutService(this.$mainWin)
    this.loadSomeSDK()
    return this.$mainWin
  }

  /** Windows that nobody asked for yet wait until the main window has its content. */
  async initialAllWindows() {
    const mainWin = this.createMainWindow()
    this.appTray ??= new AppTray(this)
    this.appTray.follow(mainWin)
    // A window made while the application quits would keep it running.
    if (!(await mainWin.whenShown) || appCanQuit()) return
    if (!app.isPackaged) {
      console.log(`ready: main window shown after ${Math.round(performance.now())} ms`)
    }
    registerLinkScheme()
    // Their pages would hold up the one that is looked at.
    if (!(await mainWin.whenRenderReady()) || appCanQuit()) return
    this.prepareLoginWindow()
    this.appTray.prepareMessageBox()
    this.screenshots.prepare()
    this.#prepareCreateChannelDialog({ isNeedBindPhone: false, nickname: '' })
  }

  loadSomeSDK() {
    if (this.sdkIsLoaded) return
    this.sdkIsLoaded = true
    loadEngineBridges(() => this.mainWindow)
  }

  showMainWindow() {
    if (this.mainWindow) this.$mainWin?.show()
  }

  /** Brings the main window forward after a notice was clicked. */
  afterClickNotify() {
    const { mainWindow } = this
    if (!mainWindow) throw new Error('There is no main window')
    if (mainWindow.isMinimized()) winRestoreManager.autoRestore(mainWindow)
    this.showMainWindow()
  }

  prepareLoginWindow() {
    if (!this.$login || this.$login.destoryed) {
      this.$login = new LoginWindow(this.createMainWindow())
    }
    return this.$login
  }

  openCreateChannelDialog(params: CreateChannelParams) {
    const dialog = this.#prepareCreateChannelDialog(params)
    return dialog.showDialog(params, this.mainWindow)
  }

  /** What was typed there is its user's, and so would be the channel of whoever comes next. */
  #leaveCreateChannelDialog() {
    for (const window of openWindows.values()) {
      // A picture that is being cropped lies over the window that it is for.
      if (window.name === 'image-cropper') window.close()
    }
    if (this.$channelCreateDialog?.isWindowOpen) this.$channelCreateDialog.hide()
  }

  #prepareCreateChannelDialog(params: CreateChannelParams) {
    if (!this.$channelCreateDialog || this.$channelCreateDialog.destoryed) {
      this.$channelCreateDialog = new CreateChannelDialog(params)
    }
    return this.$channelCreateDialog
  }

  #answerPages() {
    answerWindowControls()
    answerMainWindowCalls(this)
    answerSubWindowCalls(this)
    answerSignInCalls(this)
    answerComputerCalls()
    takePageReports()
    registerBridgeServices()
    broadcast.answerPages()
  }

  #followStarts() {
    app.on('second-instance', (_event, processArguments) => {
      const { startArguments } = readStartSettings(processArguments, app.isPackaged)
      logger.info('second-instance', startArguments)
      if (isWindows()) this.#takeStart(startArguments)
    })
    // Listening before the application is ready keeps the link that started it.
    app.on('open-url', (event, link) => {
      event.preventDefault()
      logger.info('open-url ====>', link)
      if (isMacOs()) schemeHandler(this, link)
    })
  }

  #takeStart(startArguments: readonly string[]) {
    const route = routeStart(startArguments)
    sharedConfig.setIsOpenedByPCClient(route.type === 'pcclient')
    if (route.type === 'link') schemeHandler(this, route.link)
    else this.showMainWindow()
  }

  /** On Windows a link or a start by the PC client may come with the first start as well. */
  #handleAfterReady() {
    const { startArguments } = thisStart
    logger.info('_handleAfterReady', startArguments.length, startArguments)
    if (startArguments.length > 1) this.#takeStart(startArguments)
  }

  #followQuit() {
    let isSaved = false
    const save = once(async () => {
      const tasks = [...lastTasks].map((task) => task())
      await Promise.all([this.$mainWin?.saveLastChanges(), clearPlatformCache(), ...tasks])
      isSaved = true
    })
    app.on('before-quit', (event) => {
      if (isSaved) setAppCanQuit(true)
      else holdQuit(event, save)
    })
    app.on('window-all-closed', () => {
      if (!isMacOs()) app.quit()
    })
    app.on('will-quit', () => {
      for (const window of openWindows.values()) {
        logger.info('will-quit, 关闭窗口', window.name)
        window.destory()
      }
      this.appTray?.destroy()
    })
  }
}

function registerLinkScheme() {
  if (app.isPackaged) app.setAsDefaultProtocolClient(env.APP_SCHEMES)
  // Electron's binary alone would not know which application a link is for.
  else app.setAsDefaultProtocolClient(env.APP_SCHEMES, process.execPath, [app.getAppPath()])
}
