import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import type { OpenedPage } from './browser/browser'
import { createEvent } from './event'
import type { PageStart } from './page-runtime'
import { screen } from './screen'
import { type ContentsOptions, WebContents, type WindowMessage } from './web-contents'

type Bounds = Electron.Rectangle
type State = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

/** What a window needs of the running application. */
export interface WindowHome {
  contentsOptions(): Pick<ContentsOptions, 'browser' | 'session' | 'userAgent'>
  hasDisplay: boolean
  pageProcess: Omit<PageStart, 'argv' | 'hasDisplay' | 'isMainFrame'>
  created(window: BrowserWindow): void
  closed(): void
  refusedToClose(): void
}

let home: WindowHome
let lastId = 0
const living = new Map<number, BrowserWindow>()
let focused: BrowserWindow | null = null

export function connectWindows(windowHome: WindowHome): void {
  home = windowHome
}

/** Reads #RRGGBB and #AARRGGBB, the forms in which the application names its backgrounds. */
function parseColor(text = '') {
  const digits = text.match(/^#([0-9a-f]{2})?([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})$/i)
  if (!digits) return undefined
  const [a = 255, r = 0, g = 0, b = 0] = digits
    .slice(1)
    .map((pair) => (pair === undefined ? undefined : Number.parseInt(pair, 16)))
  return { r, g, b, a: a / 255 }
}

const STILL_ANSWERED = ['constructor', 'isDestroyed', 'destroy']

function refuse(): never {
  throw new TypeError('Object has been destroyed')
}

/** How long a page may leave the window without an answer, in milliseconds. */
const PATIENCE = 30_000

export class BrowserWindow extends EventEmitter {
  readonly id = ++lastId
  readonly webContents: WebContents
  private bounds: Bounds
  private state: State = 'normal'
  private beforeMinimize: State = 'normal'
  private visible = false
  private gone = false
  private readonly children = new Set<BrowserWindow>()
  private readonly parent?: BrowserWindow
  private resizable: boolean
  private minimumSize: [number, number]
  private maximumSize: [number, number]
  private onTop: boolean
  private skipsTaskbar: boolean
  private onAllWorkspaces = false
  private opacity: number
  private flashing = false
  private title: string
  private heartbeat?: NodeJS.Timeout

  constructor(private readonly options: Electron.BrowserWindowConstructorOptions = {}) {
    super()
    this.setMaxListeners(0)
    const { width = 800, height = 600, x, y } = options
    this.resizable = options.resizable ?? true
    this.minimumSize = [options.minWidth ?? 0, options.minHeight ?? 0]
    this.maximumSize = [options.maxWidth ?? 0, options.maxHeight ?? 0]
    this.onTop = options.alwaysOnTop ?? false
    this.skipsTaskbar = options.skipTaskbar ?? false
    this.opacity = options.opacity ?? 1
    this.title = options.title ?? ''
    this.parent = options.parent as unknown as BrowserWindow | undefined
    this.parent?.children.add(this)
    this.bounds = { x: 0, y: 0, width, height }
    this.bounds = { ...this.centred(), ...(x !== undefined && y !== undefined && { x, y }) }

    const {
      preload,
      additionalArguments = [],
      nodeIntegrationInSubFrames = false,
    } = options.webPreferences ?? {}
    this.webContents = new WebContents({
      ...home.contentsOptions(),
      preload: preload ? readFileSync(preload, 'utf8') : '',
      hasPreloadInFrames: nodeIntegrationInSubFrames,
      start: {
        ...home.pageProcess,
        isMainFrame: true,
        argv: [process.execPath, '--type=renderer', ...additionalArguments],
        hasDisplay: home.hasDisplay,
      },
      onWindowMessage: (message) => this.gone || this.receive(message),
    })
    this.webContents.order((page) => {
      this.place(page, this.bounds)
      const color = parseColor(options.transparent ? '#00000000' : options.backgroundColor)
      if (color) page.session.tell('Emulation.setDefaultBackgroundColorOverride', { color })
      const hasTitleBar = options.frame !== false && options.titleBarStyle !== 'hidden'
      if (!hasTitleBar) page.desktop?.removeTitleBar()
    })
    this.announceFirstPaint()
    living.set(this.id, this)
    home.created(this)
    if (options.show !== false) this.show()
  }

  static getAllWindows(): BrowserWindow[] {
    return [...living.values()]
  }

  static getFocusedWindow(): BrowserWindow | null {
    return focused
  }

  static fromId(id: number): BrowserWindow | null {
    return living.get(id) ?? null
  }

  static fromWebContents(contents: WebContents): BrowserWindow | null {
    return BrowserWindow.getAllWindows().find((window) => window.webContents === contents) ?? null
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url)
  }

  reload(): void {
    this.webContents.reload()
  }

  isDestroyed(): boolean {
    return this.gone
  }

  show(): void {
    this.reveal()
    this.focus()
  }

  showInactive(): void {
    this.reveal()
  }

  private reveal(): void {
    if (this.visible) return
    this.visible = true
    this.webContents.order((page) => {
      page.desktop?.show()
      page.desktop?.set('skip_taskbar', this.skipsTaskbar)
      // The window manager may have forgotten this while the window or its parent was out of sight.
      if (this.onTop) page.desktop?.set('above', true)
      this.parent?.webContents.order(({ desktop }) => desktop && page.desktop?.setParent(desktop))
      for (const child of this.children) {
        if (child.visible)
          child.webContents.order(({ desktop }) => desktop?.standAbove(page.desktop))
      }
      if (this.state !== 'minimized') this.applyState(page)
    })
    this.watchHeartbeat()
    this.parent?.updateInput()
    this.emit('show')
  }

  hide(): void {
    if (!this.visible) return
    this.visible = false
    this.webContents.order(async (page) => {
      // A child that is minimised in sight takes its parent with it.
      if (page.desktop) await page.desktop.hide()
      // Only a minimised window's page knows that nobody sees it.
      if (!this.visible && !this.gone) this.setBrowserState(page, 'minimized')
    })
    clearInterval(this.heartbeat)
    this.parent?.updateInput()
    this.emit('hide')
    this.loseFocus()
  }

  isVisible(): boolean {
    return this.visible
  }

  focus(): void {
    if (!this.isInSight()) return
    this.webContents.order((page) => {
      page.session.tell('Page.bringToFront')
      page.desktop?.focus()
    })
    this.gainFocus()
  }

  blur(): void {
    this.loseFocus()
  }

  isFocused(): boolean {
    return focused === this
  }

  /** The window goes a moment later: until then the application can still use it. */
  close(): void {
    const event = createEvent()
    this.emit('close', event)
    if (event.defaultPrevented) home.refusedToClose()
    else setImmediate(() => this.destroy())
  }

  destroy(): void {
    if (this.gone) return
    this.gone = true
    for (const child of [...this.children]) child.destroy()
    this.parent?.children.delete(this)
    if (this.parent && !this.parent.gone) this.parent.updateInput()
    living.delete(this.id)
    clearInterval(this.heartbeat)
    if (focused === this) focused = null
    this.webContents.end()
    for (const name of Object.getOwnPropertyNames(BrowserWindow.prototype)) {
      if (!STILL_ANSWERED.includes(name)) Object.defineProperty(this, name, { value: refuse })
    }
    this.emit('closed')
    home.closed()
  }

  minimize(): void {
    if (this.state === 'minimized') return
    this.beforeMinimize = this.state
    this.setState('minimized')
    this.emit('minimize')
    this.loseFocus()
  }

  isMinimized(): boolean {
    return this.state === 'minimized'
  }

  restore(): void {
    if (this.state === 'minimized') {
      this.setState(this.beforeMinimize)
      this.emit('restore')
      this.focus()
    } else if (this.state === 'maximized') this.unmaximize()
  }

  maximize(): void {
    if (this.state === 'maximized') return
    this.visible = true
    this.setState('maximized')
    this.emit('maximize')
    this.emit('resize')
  }

  unmaximize(): void {
    if (this.state !== 'maximized') return
    this.setState('normal')
    this.emit('unmaximize')
    this.emit('resize')
  }

  isMaximized(): boolean {
    return this.state === 'maximized'
  }

  setFullScreen(flag: boolean): void {
    if (flag === this.isFullScreen() || (flag && this.options.fullscreenable === false)) return
    this.setState(flag ? 'fullscreen' : 'normal')
    this.emit(flag ? 'enter-full-screen' : 'leave-full-screen')
  }

  isFullScreen(): boolean {
    return this.state === 'fullscreen'
  }

  getBounds(): Bounds {
    if (this.state === 'maximized') return { ...this.display().workArea }
    if (this.state === 'fullscreen') return { ...this.display().bounds }
    return { ...this.bounds }
  }

  getNormalBounds(): Bounds {
    return { ...this.bounds }
  }

  setBounds(bounds: Partial<Bounds>, _animate?: boolean): void {
    const before = this.bounds
    const next = this.limited({ ...before, ...bounds })
    this.bounds = next
    this.webContents.order((page) => this.place(page, next))
    if (next.width !== before.width || next.height !== before.height) this.emit('resize')
    if (next.x !== before.x || next.y !== before.y) this.emit('move')
  }

  getSize(): number[] {
    const { width, height } = this.getBounds()
    return [width, height]
  }

  setSize(width: number, height: number, animate?: boolean): void {
    this.setBounds({ width, height }, animate)
  }

  getPosition(): number[] {
    const { x, y } = this.getBounds()
    return [x, y]
  }

  setPosition(x: number, y: number, animate?: boolean): void {
    this.setBounds({ x, y }, animate)
  }

  center(): void {
    this.setBounds(this.centred())
  }

  setMinimumSize(width: number, height: number): void {
    this.minimumSize = [width, height]
  }

  getMinimumSize(): number[] {
    return [...this.minimumSize]
  }

  setResizable(resizable: boolean): void {
    this.resizable = resizable
  }

  isResizable(): boolean {
    return this.resizable
  }

  setAlwaysOnTop(flag: boolean, _level?: string, _relativeLevel?: number): void {
    if (flag === this.onTop) return
    this.onTop = flag
    this.webContents.order((page) => page.desktop?.set('above', flag))
    this.emit('always-on-top-changed', createEvent(), flag)
  }

  isAlwaysOnTop(): boolean {
    return this.onTop
  }

  setOpacity(opacity: number): void {
    this.opacity = Math.min(1, Math.max(0, opacity))
  }

  getOpacity(): number {
    return this.opacity
  }

  flashFrame(flag: boolean): void {
    this.flashing = flag
    this.webContents.order((page) => page.desktop?.set('demands_attention', flag))
  }

  /** Whether the taskbar entry calls for attention; the real thing only shows it. */
  isFlashing(): boolean {
    return this.flashing
  }

  setTitle(title: string): void {
    this.title = title
  }

  getTitle(): string {
    return this.title
  }

  getParentWindow(): Electron.BrowserWindow | null {
    return (this.parent as never) ?? null
  }

  getChildWindows(): Electron.BrowserWindow[] {
    return [...this.children] as never[]
  }

  isModal(): boolean {
    return Boolean(this.parent && this.options.modal)
  }

  setSkipTaskbar(skip: boolean): void {
    this.skipsTaskbar = skip
    this.webContents.order((page) => page.desktop?.set('skip_taskbar', skip))
  }

  setVisibleOnAllWorkspaces(visible: boolean, _options?: object): void {
    this.onAllWorkspaces = visible
    this.webContents.order((page) => page.desktop?.set('sticky', visible))
  }

  isVisibleOnAllWorkspaces(): boolean {
    return this.onAllWorkspaces
  }

  private display(): Electron.Display {
    return screen.getDisplayMatching(this.bounds)
  }

  /** In the middle of the parent where it is in sight, else of the screen. */
  private centred(): Bounds {
    const { width, height } = this.bounds
    const area = this.parent?.visible ? this.parent.getBounds() : this.display().workArea
    return {
      x: area.x + Math.round((area.width - width) / 2),
      y: area.y + Math.round((area.height - height) / 2),
      width,
      height,
    }
  }

  /** A window takes no input while a modal child of its own is open. */
  private updateInput(): void {
    const ignore = [...this.children].some((child) => child.visible && child.isModal())
    this.webContents.order(({ session }) => session.tell('Input.setIgnoreInputEvents', { ignore }))
  }

  private limited(bounds: Bounds): Bounds {
    const limit = (size: number, least: number, most: number) =>
      Math.round(Math.max(least, most > 0 ? Math.min(size, most) : size))
    return {
      x: Math.round(bounds.x),
      y: Math.round(bounds.y),
      width: limit(bounds.width, this.minimumSize[0], this.maximumSize[0]),
      height: limit(bounds.height, this.minimumSize[1], this.maximumSize[1]),
    }
  }

  private setState(state: State): void {
    this.state = state
    this.webContents.order((page) => {
      if (this.visible) this.applyState(page)
    })
  }

  private applyState(page: OpenedPage): void {
    this.setBrowserState(page, this.state)
    if (this.state === 'normal') this.place(page, this.bounds)
  }

  private setBrowserState({ windowId }: OpenedPage, windowState: State): void {
    const { browser } = home.contentsOptions()
    // The browser only takes a window from one special state to another by way of the normal one.
    if (windowState !== 'normal') {
      browser.session.tell('Browser.setWindowBounds', {
        windowId,
        bounds: { windowState: 'normal' },
      })
    }
    browser.session.tell('Browser.setWindowBounds', { windowId, bounds: { windowState } })
  }

  private place({ windowId }: OpenedPage, { x, y, width, height }: Bounds): void {
    if (this.state !== 'normal') return
    home.contentsOptions().browser.session.tell('Browser.setWindowBounds', {
      windowId,
      bounds: { left: x, top: y, width, height },
    })
  }

  /** A page may gain the focus while its window is going out of sight; the window itself can't. */
  private isInSight(): boolean {
    return this.visible && this.state !== 'minimized'
  }

  private gainFocus(): void {
    if (focused === this) return
    focused?.loseFocus()
    focused = this
    this.flashing = false
    this.emit('focus')
  }

  private loseFocus(): void {
    if (focused !== this) return
    focused = null
    this.emit('blur')
  }

  private announceFirstPaint(): void {
    const painted = new Promise<void>((resolve) => {
      this.webContents.once('first-paint', resolve)
      // A page that draws nothing at first counts as drawn soon after its load.
      this.webContents.once('did-finish-load', () => setTimeout(resolve, 100))
    })
    painted.then(() => this.gone || this.emit('ready-to-show'))
  }

  private receive(message: WindowMessage): void {
    if (message.kind === 'close') this.close()
    else if (message.kind === 'lost') this.destroy()
    else if (message.kind === 'drag') this.drag(message)
    else if (message.event === 'focus') this.isInSight() && this.gainFocus()
    else if (message.event === 'blur') this.loseFocus()
    else if (message.event === 'zoom') this.zoom()
    else this.followDesktop()
  }

  private zoom(): void {
    if (this.state === 'maximized') this.unmaximize()
    else if (this.resizable) this.maximize()
  }

  private drag({ x, y }: { x: number; y: number }): void {
    if (this.state === 'normal') this.setBounds({ x, y })
  }

  /** The person may have changed the window by the desktop's own means. */
  private followDesktop(): void {
    this.webContents.order(async (page) => {
      const { windowId } = page
      const { browser } = home.contentsOptions()
      const { state } = this
      const found = await browser.session.send('Browser.getWindowBounds', { windowId })
      const { windowState = 'normal', left = 0, top = 0, width = 0, height = 0 } = found.bounds
      // What was so before the last order says nothing of the person.
      if (!this.visible || this.gone || this.state !== state) return
      if (windowState === 'normal' && this.state === 'normal') {
        const before = this.bounds
        const size = this.resizable ? { width, height } : before
        this.bounds = this.limited({ ...size, x: left, y: top })
        // The window manager doesn't know what sizes the application allows.
        const now = this.bounds
        if (now.width !== width || now.height !== height) this.place(page, now)
        if (now.width !== before.width || now.height !== before.height) this.emit('resize')
        if (now.x !== before.x || now.y !== before.y) this.emit('move')
      } else if (this.state === 'minimized' && windowState !== 'minimized') {
        // On its way to the taskbar the window has lost what it was before.
        this.restore()
      } else if (windowState !== this.state) {
        const event = { normal: 'restore', minimized: 'minimize', maximized: 'maximize' } as const
        const wasMaximized = this.state === 'maximized'
        if (windowState === 'minimized') this.beforeMinimize = this.state
        this.state = windowState
        if (windowState !== 'fullscreen') {
          this.emit(wasMaximized && windowState === 'normal' ? 'unmaximize' : event[windowState])
        }
      }
    })
  }

  private watchHeartbeat(): void {
    let isResponsive = true
    let asked = 0
    clearInterval(this.heartbeat)
    this.heartbeat = setInterval(() => {
      if (asked > 0) {
        if (isResponsive && Date.now() - asked >= PATIENCE) {
          isResponsive = false
          this.emit('unresponsive')
        }
        return
      }
      asked = Date.now()
      this.webContents.order(({ session }) =>
        session
          .send('Runtime.evaluate', { expression: '0' })
          .catch(() => {})
          .then(() => {
            asked = 0
            if (isResponsive) return
            isResponsive = true
            if (!this.gone) this.emit('responsive')
          }),
      )
    }, PATIENCE / 6)
    this.heartbeat.unref()
  }
}
