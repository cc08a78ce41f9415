import { EventEmitter } from 'node:events'
import type { Browser, OpenedPage } from './browser/browser'
import type { Session as BrowserSession } from './browser/devtools'
import { announce } from './desktop-tools'
import { createEvent, throwLater } from './event'
import { answerCall, receiveMessage } from './ipc-main'
import type { HostMessage, PageMessage, PageStart } from './page-runtime'
import { BINDING, FRAME_WORLD, pageScript } from './page-script'
import { refuseNotices } from './permissions'
import { fromBrowserAddress, toBrowserAddress } from './protocol'
import { watchRequests } from './requests'
import type { Session } from './session'
import { FrameTree, type WebFrameMain } from './web-frame'
import { createWire } from './wire'

const wire = createWire()
const living = new Map<number, WebContents>()
let lastId = 0

/** What happens to a window from its page or from the desktop. */
export type WindowMessage =
  Extract<PageMessage, { kind: 'close' | 'window' | 'drag' }> | { kind: 'lost' }

export interface ContentsOptions {
  browser: Browser
  session: Session
  userAgent: string
  preload: string
  hasPreloadInFrames: boolean
  start: PageStart
  onWindowMessage(message: WindowMessage): void
}

/** The page of a window. Orders given before the browser has opened it wait for it, in order. */
export class WebContents extends EventEmitter {
  readonly id = ++lastId
  readonly session: Session
  readonly navigationHistory = {
    clear: () => this.order(({ session }) => session.tell('Page.resetNavigationHistory')),
    canGoBack: () => false,
    canGoForward: () => false,
  }
  private readonly opened: Promise<OpenedPage>
  private page?: OpenedPage
  private frames?: FrameTree
  private agent: string
  private windowOpenHandler?: (details: Electron.HandlerDetails) => { action: 'allow' | 'deny' }
  /** Where the application sends the page, which needs no one's leave. */
  private ordered = ''
  private leaving = false
  private loading = false
  private gone = false

  constructor(private readonly options: ContentsOptions) {
    super()
    this.setMaxListeners(0)
    this.session = options.session
    this.agent = options.userAgent
    living.set(this.id, this)
    this.opened = options.browser.open().then(async (page) => {
      if (!this.gone) await this.prepare(page)
      this.page = page
      return page
    })
    // The browser has ended: so will the application.
    this.opened.catch(() => {})
  }

  static fromId(id: number): WebContents | undefined {
    return living.get(id)
  }

  static getAllWebContents(): WebContents[] {
    return [...living.values()]
  }

  get mainFrame(): WebFrameMain {
    if (!this.frames) throw new Error('The page has not been opened yet')
    return this.frames.main
  }

  get userAgent(): string {
    return this.agent
  }

  set userAgent(value: string) {
    this.setUserAgent(value)
  }

  getUserAgent(): string {
    return this.agent
  }

  setUserAgent(userAgent: string): void {
    this.agent = userAgent
    this.order(({ session }) => session.tell('Emulation.setUserAgentOverride', { userAgent }))
  }

  getURL(): string {
    return this.frames?.main.url ?? ''
  }

  isDestroyed(): boolean {
    return this.gone
  }

  send(channel: string, ...values: unknown[]): void {
    this.assertAlive()
    this.deliver({ kind: 'event', channel, values })
  }

  async loadURL(url: string): Promise<void> {
    this.assertAlive()
    this.loading = true
    const { session } = await this.opened
    const finished = Promise.race([
      new Promise<void>((resolve) => this.once('did-finish-load', resolve)),
      session.ended.then(() => Promise.reject(new Error(`ERR_FAILED (-2) loading '${url}'`))),
    ])
    finished.catch(() => {})
    this.ordered = withoutFragment(toBrowserAddress(url))
    this.options.browser.session.tell('Browser.grantPermissions', {
      origin: new URL(toBrowserAddress(url)).origin,
      permissions: this.session.permissions.grants(this, url),
    })
    const { errorText } = await session.send('Page.navigate', { url: toBrowserAddress(url) })
    if (errorText) {
      this.loading = false
      this.emit('did-fail-load', createEvent(), -2, errorText, url, true)
      throw new Error(`${errorText} loading '${url}'`)
    }
    await finished
  }

  reload(ignoreCache = false): void {
    this.order(({ session }) => {
      this.ordered = withoutFragment(toBrowserAddress(this.getURL()))
      session.tell('Page.reload', { ignoreCache })
    })
  }

  reloadIgnoringCache(): void {
    this.reload(true)
  }

  /** Also ends a page that answers nothing any more. */
  forcefullyCrashRenderer(): void {
    this.order(({ session }) => session.tell('Page.crash'))
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    this.assertAlive()
    await this.opened
    if (this.loading) {
      await new Promise<void>((resolve) => this.once('did-stop-loading', resolve))
    }
    return this.mainFrame.executeJavaScript(code, userGesture)
  }

  setWindowOpenHandler(
    handler: (details: Electron.HandlerDetails) => { action: 'allow' | 'deny' },
  ): void {
    this.windowOpenHandler = handler
  }

  openDevTools(): void {
    this.order(({ targetId }) =>
      this.options.browser.session.tell('Target.openDevTools', { targetId }),
    )
  }

  focus(): void {
    this.order(({ session }) => session.tell('Page.bringToFront'))
  }

  /** Runs an order for the page now, or once the browser has opened it. */
  order(action: (page: OpenedPage) => void): void {
    if (this.gone) return
    if (this.page) action(this.page)
    else this.opened.then((page) => this.gone || action(page)).catch(() => {})
  }

  end(): void {
    if (this.gone) return
    this.gone = true
    living.delete(this.id)
    for (const frame of this.frames?.all ?? []) frame.end()
    const { session } = this.options.browser
    this.opened.then(
      ({ targetId }) => session.tell('Target.closeTarget', { targetId }),
      // There is nothing to close where the browser ended before it opened the page.
      () => {},
    )
    this.emit('destroyed')
  }

  private assertAlive(): void {
    if (this.gone) throw new TypeError('Object has been destroyed')
  }

  private async prepare(page: OpenedPage): Promise<void> {
    const { session } = page
    const { browser, preload, hasPreloadInFrames, start } = this.options
    const frames = new FrameTree(session, page.targetId, (id) => browser.sessionOf(id))
    this.frames = frames

    frames.on('created', (frame) => this.emit('frame-created', createEvent(), { frame }))
    const originOf = (frameId: string) => frames.originOf(frameId)
    const hearNewWindows = (frame: BrowserSession) =>
      frame.on('Page.windowOpen', ({ url, windowName, windowFeatures }) => {
        this.windowOpenHandler?.({
          url: fromBrowserAddress(url),
          frameName: windowName,
          features: windowFeatures.join(),
          // Only a window that names its features goes without a tool bar.
          disposition: windowFeatures.includes('toolbar') ? 'foreground-tab' : 'new-window',
          referrer: { url: '', policy: 'default' },
        })
      })
    const hearPreload = (process: BrowserSession) =>
      process.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
        const frame = name === BINDING && frames.withPreload(process, executionContextId)
        if (!frame) return
        for (const message of wire.decode(payload) as PageMessage[]) {
          try {
            this.receive(frame, message)
          } catch (error) {
            throwLater(error)
          }
        }
      })
    const prepareFrames = (process: BrowserSession) => {
      if (!hasPreloadInFrames) return
      const ofFrames = { ...start, isMainFrame: false, hasDisplay: false }
      const source = pageScript(preload, ofFrames)
      process.tell('Runtime.addBinding', { name: BINDING, executionContextName: FRAME_WORLD })
      process.tell('Page.addScriptToEvaluateOnNewDocument', { source, worldName: FRAME_WORLD })
    }
    hearNewWindows(session)
    hearPreload(session)
    prepareFrames(session)
    frames.on('session', (inner, url) => {
      hearNewWindows(inner)
      hearPreload(inner)
      prepareFrames(inner)
      if (!this.session.permissions.allows(this, 'notifications', url, false)) {
        inner.tell('Page.addScriptToEvaluateOnNewDocument', { source: `(${refuseNotices})()` })
      }
      inner.tell('Emulation.setUserAgentOverride', { userAgent: this.agent })
      watchRequests(inner, this.session, this.id, { allows: () => true, originOf })
    })
    frames.on('navigated', (frame) => {
      if (frame !== frames.main) return
      this.ordered = ''
      this.emit('did-navigate', createEvent(), frame.url, 200, '')
    })
    frames.on(
      'dom-ready',
      (frame) => frame === frames.main && this.emit('dom-ready', createEvent()),
    )
    frames.on('painted', () => this.emit('first-paint'))
    session.on('Page.frameRequestedNavigation', ({ frameId }) => {
      if (frames.isMain(frameId)) this.leaving = true
    })
    session.on('Page.frameClearedScheduledNavigation', ({ frameId }) => {
      if (frames.isMain(frameId)) this.leaving = false
    })
    session.on('Page.frameStartedLoading', ({ frameId }) => {
      if (!frames.isMain(frameId)) return
      this.leaving = true
      this.loading = true
      this.emit('did-start-loading', createEvent())
    })
    session.on('Page.loadEventFired', () => {
      this.loading = false
      // Without a person's touch the browser would close a window unasked.
      if (start.hasDisplay) session.tell('Runtime.evaluate', { expression: '0', userGesture: true })
      this.emit('did-finish-load', createEvent())
    })
    session.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (!frames.isMain(frameId)) return
      this.leaving = false
      this.loading = false
      this.emit('did-stop-loading', createEvent())
    })
    session.on('Page.javascriptDialogOpening', ({ type, message }) => {
      const accept = type === 'beforeunload' ? this.mayLeavePage() : false
      if (type !== 'beforeunload') announce(`${type}: ${message}`)
      // A question that ends before the browser has drawn it can leave the page dark.
      setTimeout(
        () => session.tell('Page.handleJavaScriptDialog', { accept: accept || this.gone }),
        accept ? 0 : 300,
      )
    })
    session.ended.then(() => this.gone || this.options.onWindowMessage({ kind: 'lost' }))
    session.on('Inspector.targetCrashed', () => {
      this.emit('render-process-gone', createEvent(), { reason: 'crashed', exitCode: 1 })
    })
    const scripts = [
      session.send('Runtime.addBinding', { name: BINDING }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageScript(preload, start) }),
    ]
    session.tell('Emulation.setUserAgentOverride', { userAgent: this.agent })
    watchRequests(session, this.session, this.id, {
      allows: ({ frameId, request, redirectedRequestId }) => {
        const isOrdered = request.url === this.ordered && !redirectedRequestId
        if (!frames.isMain(frameId) || isOrdered) return true
        const url = fromBrowserAddress(request.url)
        const event = createEvent({ url, isMainFrame: true, isSameDocument: false })
        this.emit(redirectedRequestId ? 'will-redirect' : 'will-navigate', event, url)
        return !event.defaultPrevented
      },
      originOf,
    })
    page.start()
    // The page's process keeps these: a navigation that overtook them would go without.
    await Promise.all(scripts)
  }

  private mayLeavePage(): boolean {
    if (this.gone) return true
    // Pages with a display ask before every unload, because the desktop may close their window.
    if (this.options.start.hasDisplay) {
      if (!this.leaving) this.options.onWindowMessage({ kind: 'close' })
      return this.leaving
    }
    const event = createEvent()
    this.emit('will-prevent-unload', event)
    return event.defaultPrevented
  }

  private receive(frame: WebFrameMain, message: PageMessage): void {
    if (message.kind === 'send') {
      this.emit('ipc-message', createEvent(), message.channel, ...message.values)
      receiveMessage(this, frame, message.channel, message.values)
      return
    }
    if (message.kind !== 'invoke') {
      this.options.onWindowMessage(message)
      return
    }
    const { id, channel } = message
    answerCall(this, frame, channel, message.values)
      .then((value) => this.deliver({ kind: 'answer', id, value }, frame))
      .catch((error) => {
        const message = `Error invoking remote method '${channel}': ${error}`
        this.deliver({ kind: 'failure', id, message }, frame)
      })
  }

  private deliver(message: HostMessage, frame = this.frames?.main): void {
    frame?.tellPreload(wire.encode(message))
  }
}

/** An address as its request has it. */
function withoutFragment(address: string): string {
  const url = new URL(address)
  url.hash = ''
  return url.href
}
