import { EventEmitter } from 'node:events'
import type Protocol from 'devtools-protocol'
import {
  type Chromium,
  type ChromiumOptions,
  KEEPER_TITLE,
  startChromium,
  titlePage,
} from './chromium'
import { adoptWindow, type DesktopWindow } from './desktop-window'
import type { Session } from './devtools'

/** A page of its own window, paused before its first document until `start` is called. */
export interface OpenedPage {
  targetId: string
  session: Session
  windowId: number
  /** The window on the person's desktop, where there is one. */
  desktop?: DesktopWindow
  start(): void
}

type Attached = Protocol.Target.AttachedToTargetEvent

interface BrowserEvents {
  exit: []
}

/** The running browser: opens windows one after the other and closes those nobody asked for. */
export class Browser extends EventEmitter<BrowserEvents> {
  private readonly chromium: Chromium
  private readonly keeper: Promise<{ session: Session; targetId: string }>
  private expected?: (page: Attached) => boolean
  private opening: Promise<unknown> = Promise.resolve()
  private count = 0

  constructor(private readonly options: ChromiumOptions) {
    super()
    this.chromium = startChromium(options)
    // Without an exit where it never started.
    this.chromium.process.once('close', () => this.emit('exit'))
    const { browser } = this.chromium.devTools
    browser.on('Target.attachedToTarget', (attached) => this.receive(attached))
    this.keeper = this.next((page) => page.targetInfo.url === titlePage(KEEPER_TITLE)).then(
      (page) => {
        const session = this.chromium.devTools.session(page.sessionId)
        session.tell('Runtime.runIfWaitingForDebugger')
        return { session, targetId: page.targetInfo.targetId }
      },
    )
    browser.tell('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    })
    if (!options.headless) {
      // The keeper is out of sight, but it would be listed among the open windows.
      this.keeper.then(() => adoptWindow(KEEPER_TITLE)).then((window) => window?.hide())
    }
  }

  get session(): Session {
    return this.chromium.devTools.browser
  }

  sessionOf(id: string): Session {
    return this.chromium.devTools.session(id)
  }

  open(): Promise<OpenedPage> {
    const opened = this.opening.then(() => this.openNext())
    this.opening = opened.catch(() => {})
    return opened
  }

  /** The screen as pages measure it, and how many of its pixels one of theirs takes. */
  async measureScreen(): Promise<string> {
    const { session } = await this.keeper
    const expression = `[screen.width, 'x', screen.height, '@', devicePixelRatio].join('')`
    const { result } = await session.send('Runtime.evaluate', { expression })
    return String(result.value)
  }

  async clearCache(): Promise<void> {
    const { session } = await this.keeper
    await session.send('Network.clearBrowserCache')
  }

  async close(): Promise<void> {
    const ended = new Promise<void>((resolve) => this.once('exit', resolve))
    this.session.tell('Browser.close')
    const insist = setTimeout(() => this.chromium.process.kill('SIGKILL'), 3000)
    await ended
    clearTimeout(insist)
  }

  private async openNext(): Promise<OpenedPage> {
    const keeper = await this.keeper
    const title = `window-${process.pid}-${++this.count}`
    let page: Attached
    if (this.options.headless) {
      const next = this.next(({ targetInfo }) => targetInfo.openerId === keeper.targetId)
      keeper.session.tell('Runtime.evaluate', {
        expression: `window.open('about:blank', '_blank', 'noopener,popup,width=800,height=600')`,
        userGesture: true,
      })
      page = await next
    } else {
      const address = titlePage(title)
      const next = this.next(({ targetInfo }) => targetInfo.url === address)
      this.chromium.openAppWindow(address)
      page = await next
    }
    const { targetId } = page.targetInfo
    const { windowId } = await this.session.send('Browser.getWindowForTarget', { targetId })
    const session = this.sessionOf(page.sessionId)
    const desktop = this.options.headless ? undefined : await adoptWindow(title)
    desktop?.hide()
    return {
      targetId,
      session,
      windowId,
      desktop,
      start: () => session.tell('Runtime.runIfWaitingForDebugger'),
    }
  }

  private next(isExpected: (page: Attached) => boolean): Promise<Attached> {
    return new Promise((resolve) => {
      this.expected = (page) => {
        if (!isExpected(page)) return false
        this.expected = undefined
        resolve(page)
        return true
      }
    })
  }

  private receive(attached: Attached): void {
    const { targetInfo, sessionId } = attached
    const session = this.sessionOf(sessionId)
    if (targetInfo.type === 'page' && this.expected?.(attached)) return
    session.tell('Runtime.runIfWaitingForDebugger')
    // Pages open no windows of their own: their window-open handler hears of the wish by itself.
    if (targetInfo.type === 'page') {
      this.session.tell('Target.closeTarget', { targetId: targetInfo.targetId })
    }
  }
}
