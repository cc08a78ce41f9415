import { EventEmitter } from 'node:events'
import { vi } from 'vitest'

/**
 * The part of Electron that windows and channels use, without a browser. A test file takes it with
 * `vi.mock('electron', () => import('./electron'))`.
 */
export const app = {
  isPackaged: false,
  getAppPath: () => '/application',
  getPath: () => '/data',
  quit: vi.fn(),
  whenReady: async () => {},
}

let pages = 0

export class FakePage extends EventEmitter {
  readonly id = ++pages
  readonly send = vi.fn()
  readonly mainFrame = { parent: null, url: 'zvpages://app/index.html' }
  readonly navigationHistory = { clear() {} }
  isClosed = false
  isDestroyed = () => this.isClosed
  getUserAgent = () => 'agent'
  setUserAgent() {}
  setWindowOpenHandler() {}
  executeJavaScript = async () => {}
  forcefullyCrashRenderer = vi.fn()

  /** What the page was told on the channel, in order. */
  told(channel: string) {
    return this.send.mock.calls.filter(([name]) => name === channel).map(([, value]) => value)
  }
}

export class BrowserWindow extends EventEmitter {
  readonly webContents = new FakePage()
  isShown = false
  isSmall = false
  isDestroyed = () => this.webContents.isClosed
  isMinimized = () => this.isSmall
  loadURL = vi.fn(async () => {})
  focus() {}
  getBounds = () => ({ x: 0, y: 0, width: 960, height: 600 })

  show() {
    this.isShown = true
  }

  hide() {
    this.isShown = false
  }

  minimize() {
    this.isSmall = true
  }

  restore() {
    this.isSmall = false
    this.emit('restore')
  }

  close() {
    let isCancelled = false
    const preventDefault = () => {
      isCancelled = true
    }
    this.emit('close', { preventDefault })
    if (!isCancelled) this.destroy()
  }

  destroy() {
    this.webContents.isClosed = true
    this.webContents.emit('destroyed')
    this.emit('closed')
  }
}

const handlers = new Map<string, (event: object, ...values: unknown[]) => Promise<unknown>>()

export const ipcMain = Object.assign(new EventEmitter(), {
  handle(channel: string, handler: (event: object, ...values: unknown[]) => Promise<unknown>) {
    if (handlers.has(channel)) throw new Error(`A second handler for '${channel}'`)
    handlers.set(channel, handler)
  },
  removeHandler: (channel: string) => handlers.delete(channel),
})

/** Calls the host as the page does, from its top frame or another one. */
export function callHost(
  page: FakePage,
  channel: string,
  values: unknown[] = [],
  senderFrame: object = page.mainFrame,
) {
  const handler = handlers.get(channel)
  if (!handler) throw new Error(`Nothing answers '${channel}'`)
  return handler({ sender: page, senderFrame }, ...values)
}

export class Notification extends EventEmitter {
  static readonly shown: Notification[] = []

  constructor(readonly options: object) {
    super()
  }

  show() {
    Notification.shown.push(this)
  }

  close() {
    this.emit('close')
  }
}

/** Takes every text with "PNG" for a picture. */
export const nativeImage = {
  createFromBuffer: (bytes: Buffer) => ({ isEmpty: () => !bytes.includes('PNG') }),
}

export const screen = {
  getPrimaryDisplay: () => ({ size: { width: 1920, height: 1080 }, scaleFactor: 1.5 }),
  screenToDipPoint: ({ x, y }: { x: number; y: number }) => ({ x: x / 1.5, y: y / 1.5 }),
}
export const dialog = { showMessageBox: async () => ({ response: 0 }) }
export const protocol = {}
export const session = { defaultSession: { clearData: vi.fn(async () => {}) } }
export const shell = {}

/** Encrypts so that a text can't be read, which is all that tests look for. */
export const safeStorage = {
  isLocked: false,
  async encryptStringAsync(text: string) {
    if (safeStorage.isLocked) throw new Error('No key')
    return Buffer.from(text).reverse()
  },
  async decryptStringAsync(encrypted: Buffer) {
    if (safeStorage.isLocked) throw new Error('No key')
    return { result: Buffer.from(encrypted).reverse().toString(), shouldReEncrypt: false }
  },
}
