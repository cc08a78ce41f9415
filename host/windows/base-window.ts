import { EventEmitter } from 'node:events'
import { version as systemVersion } from 'node:os'
import { BrowserWindow, type BrowserWindowConstructorOptions, type WebContents } from 'electron'
import { IPC_BASE_WINDOW, type SubWindowInfo, type WindowName } from '#common/ipc/window'
import { getVersion } from '../config/application'
import { isMacOs, isWindows } from '../config/system'
import { deferred } from '../deferred'
import { tell } from '../ipc/answer'
import { logger } from '../logs/logger'
import { appCanQuit } from '../startup/quit-rules'
import { addDeveloperView, removeDeveloperView } from './developer-tools'
import { openWindows } from './open-windows'
import { keepToPage } from './own-page'
import { mainPageAddress, subWindowAddress } from './pages'
import { type WindowType, windowOptions } from './window-options'

export interface BaseWindowOptions extends BrowserWindowConstructorOptions {
  name: WindowName
  /** Start parameters of a sub-window's page. */
  initialParams?: Record<string, unknown>
  openAnimation?: boolean
  /** A close only hides the window while the application may not quit. */
  hideWindowWhenClose?: boolean
  isUnmountOnHide?: boolean
}

interface WindowEvents {
  /** Hidden or closed. Carries the number of the showing that ended by it. */
  onCloseOrHide: [showing: number]
  /** Closed, or hidden by a close. */
  onClose: []
  /** The page's content stands, also after the page was loaded again. */
  onRenderReady: []
}

/** What a page sent before it closed its window arrives before the window's own close event. */
const CLOSE_EVENT_DELAY = 300
const OPEN_ANIMATION_TIME = 100
/** Ends of a page's process after which another one would end the same way, or none is missed. */
const NO_CRASH = new Set(['clean-exit', 'launch-failed', 'integrity-failure'])

/** A page that ends again this soon after it was loaded anew would go on doing so. */
const CRASH_LOOP_TIME = 10_000
const MOST_CRASHES = 2
/** The main page leads back to the last room, where somebody may have written what ends it. */
const AWAY = '#/channel/discover'

let windowCount = 0

/** One window with its page. It is made hidden, and most windows only hide when they are closed. */
export class BaseWindow extends EventEmitter<WindowEvents> {
  readonly uniqueId = `base_window${++windowCount}`
  readonly name: WindowName
  readonly info: SubWindowInfo
  readonly window: BrowserWindow
  readonly webContents: WebContents
  /** Only the main page reports it. */
  readonly isRendererReady = deferred()
  /** A sub-window's page listens to what the host tells it. */
  isSubAppContainerReady = false
  isWindowOpen = false
  /** Counts how often the window was opened. */
  showing = 0
  destoryed = false
  currentShownParams: Record<string, unknown> | undefined
  #lastCrash = Number.NEGATIVE_INFINITY
  #crashes = 0
  readonly #address: string
  readonly #openAnimation: boolean
  readonly #hideWindowWhenClose: boolean
  readonly #readyToShow = deferred<boolean>()
  readonly #domReady = deferred<boolean>()

  constructor(type: WindowType, options: BaseWindowOptions) {
    super()
    const { name, initialParams, openAnimation, hideWindowWhenClose, isUnmountOnHide, ...rest } =
      options
    this.name = name
    this.info = {
      name,
      initialParams: initialParams ?? {},
      isUnmountOnHide: isUnmountOnHide ?? true,
    }
    this.#openAnimation = openAnimation ?? false
    this.#hideWindowWhenClose = hideWindowWhenClose ?? false
    this.#address = type === 'mainWindow' ? mainPageAddress : subWindowAddress

    this.window = new BrowserWindow(windowOptions(type, this.info, rest))
    this.webContents = this.window.webContents
    const userAgent = this.webContents.getUserAgent()
    this.webContents.setUserAgent(`${userAgent} virider/${getVersion()} os/${systemVersion()}`)
    keepToPage(this.webContents, this.#address)
    openWindows.set(this.webContents, this)
    addDeveloperView(this)
    this.#follow()
    this.reloadURL()
  }

  get canWindowClose() {
    return appCanQuit() || !this.#hideWindowWhenClose
  }

  /** Answers true once a hidden window is shown, and nothing for one that was open. */
  async show(params?: Record<string, unknown>): Promise<true | undefined> {
    const isMinimized = this.window.isMinimized()
    logger.info('show main window', this.isWindowOpen, isMinimized)
    if (this.isWindowOpen) {
      if (isMinimized) this.window.restore()
      this.window.focus()
      return undefined
    }
    if (!(await this.#readyToShow.promise)) return undefined
    this.currentShownParams = params
    logger.info(`${this.window.id} will show`)
    this.#reveal()
    this.#onShown()
    return true
  }

  hide() {
    const { window } = this
    this.isWindowOpen = false
    if (isMacOs() && window.isFullScreen()) {
      // Hidden any earlier, it would leave its black screen behind.
      window.once('leave-full-screen', () => this.isWindowOpen || window.hide())
      window.setFullScreen(false)
    } else {
      window.hide()
    }
    if (!this.canWindowClose) this.#dispatchCloseEvent('hidden')
  }

  focus() {
    if (this.isWindowOpen) this.window.focus()
  }

  close() {
    if (this.canWindowClose) this.window.close()
  }

  destory() {
    this.destoryed = true
    if (!this.window.isDestroyed()) this.window.destroy()
  }

  reloadURL(place = '') {
    this.window.loadURL(this.#address + place).catch(this.#logFailure)
  }

  /** Ends a page that hangs: it would do so again where a first crash leads back to. */
  endHungPage() {
    this.#crashes = 1
    this.#lastCrash = performance.now()
    this.webContents.forcefullyCrashRenderer()
  }

  /** Completes with false when the window is closed before its page stands. */
  whenDomReady() {
    return this.#domReady.promise
  }

  /** The page's content stands. A page that is loaded again reports it again. */
  onRenderReady() {
    this.isRendererReady.resolve(true)
    this.emit('onRenderReady')
  }

  /** A page that was loaded again reports this again, and knows nothing of how it was shown. */
  onContainerReady() {
    this.isSubAppContainerReady = true
    if (this.isWindowOpen) this.#tellShown()
  }

  async whenRenderReady() {
    return (await this.whenDomReady()) && this.isRendererReady.promise
  }

  #reveal() {
    const { window } = this
    if (isWindows() && this.#openAnimation) {
      window.minimize()
      setTimeout(() => {
        if (this.isWindowOpen) window.restore()
      }, OPEN_ANIMATION_TIME)
    } else if (window.isMinimized()) {
      window.restore()
    }
    window.show()
  }

  #onShown() {
    if (this.isWindowOpen) return
    this.isWindowOpen = true
    this.showing++
    this.#tellShown()
  }

  #tellShown() {
    this.#tellContainer(IPC_BASE_WINDOW.OnShown, this.currentShownParams ?? this.info.initialParams)
  }

  #follow() {
    const { window, webContents } = this
    webContents.on('dom-ready', () => {
      webContents.navigationHistory.clear()
      this.#publishInfo()
      this.#domReady.resolve(true)
    })
    // Without its page a window could not even be closed: few have a frame of the system.
    webContents.on('render-process-gone', (_event, { reason }) => {
      if (!NO_CRASH.has(reason)) setImmediate(() => this.#replacePage())
    })
    // Pages and the frames in them don't get to keep a window open.
    webContents.on('will-prevent-unload', (event) => event.preventDefault())
    window.once('ready-to-show', () => {
      logger.info(`${window.id} ready to show`)
      this.#readyToShow.resolve(true)
    })
    window.on('close', (event) => {
      logger.info(`${window.id} will close`)
      if (this.canWindowClose) return
      event.preventDefault()
      this.hide()
      this.#dispatchCloseEvent('closed')
    })
    window.on('closed', () => {
      this.isWindowOpen = false
      this.destoryed = true
      openWindows.delete(webContents)
      removeDeveloperView(this)
      this.#readyToShow.resolve(false)
      this.#domReady.resolve(false)
      this.#dispatchCloseEvent('closed')
    })
  }

  #replacePage() {
    if (this.destoryed || appCanQuit()) return
    if (this.canWindowClose) {
      this.close()
      return
    }
    const isSoon = performance.now() - this.#lastCrash < CRASH_LOOP_TIME
    this.#crashes = isSoon ? this.#crashes + 1 : 1
    this.#lastCrash = performance.now()
    if (this.#crashes > MOST_CRASHES) {
      logger.error(this.name, 'The page keeps crashing and is not loaded again')
      return
    }
    this.isSubAppContainerReady = false
    this.reloadURL(this.#crashes === 1 ? '' : AWAY)
  }

  #publishInfo() {
    const info = JSON.stringify(this.info)
    this.webContents
      .executeJavaScript(
        `globalThis.__HOST_KIVO_SUBWINDOWINFO__ = ${info}; postMessage({ type: '_host_subwindowinfo_ready' }, '*')`,
      )
      .catch(this.#logFailure)
  }

  /** A window that closes while its page loads has not failed. */
  readonly #logFailure = (error: unknown) => {
    if (!this.destoryed && !appCanQuit()) logger.error(this.name, error)
  }

  #dispatchCloseEvent(reason: 'hidden' | 'closed') {
    const { showing } = this
    this.#tellContainer(IPC_BASE_WINDOW.OnCloseOrHide, false)
    setTimeout(() => {
      this.emit('onCloseOrHide', showing)
      if (reason === 'closed') this.emit('onClose')
    }, CLOSE_EVENT_DELAY)
  }

  #tellContainer(
    ...[channel, value]:
      | [typeof IPC_BASE_WINDOW.OnShown, Record<string, unknown>]
      | [typeof IPC_BASE_WINDOW.OnCloseOrHide, false]
  ) {
    if (this.isSubAppContainerReady) tell(this.webContents, channel, value)
  }
}
