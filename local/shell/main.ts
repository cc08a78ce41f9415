import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import Module, { createRequire } from 'node:module'
import { release } from 'node:os'
import { join, resolve } from 'node:path'
import { App } from './app'
import { connectApplication } from './application'
import { Browser } from './browser/browser'
import { waitForLastBrowser } from './browser/chromium'
import { browserClipboard } from './browser-clipboard'
import { BrowserWindow, connectWindows } from './browser-window'
import { clipboard, connectClipboard } from './clipboard'
import { openControl } from './control'
import { crashReporter, crashReporterOptions } from './crash-reporter'
import type { Declared } from './declared'
import { desktopCapturer } from './desktop-capturer'
import { hasDesktop } from './desktop-tools'
import { dialog, openDialogs } from './dialog'
import { createEvent } from './event'
import { globalShortcut, pressShortcut } from './global-shortcut'
import { ipcMain } from './ipc-main'
import { Menu, MenuItem } from './menu'
import { NativeImage } from './native-image'
import { net } from './net'
import { Notification, shownNotifications } from './notification'
import { opened, shell } from './open-external'
import { clickItem, openMenus } from './open-menus'
import { powerMonitor } from './power-monitor'
import { protocol } from './protocol'
import { safeStorage } from './safe-storage'
import {
  changeDisplays,
  parseDisplaySize,
  placePointer,
  primaryDisplaySize,
  screen,
} from './screen'
import { Session } from './session'
import { mediaAccess, systemPreferences } from './system-preferences'
import { Tray, trays, useTray } from './tray'
import { WebContents } from './web-contents'

/**
 * Runs an application of Electron's kind where Electron's own binary is missing:
 * `node shell.cjs <application folder> [arguments]`.
 */
const [folder = '.', ...args] = process.argv.slice(2)
const appFolder = resolve(folder)
process.argv = [process.execPath, appFolder, ...args]

const packageRecord = JSON.parse(readFileSync(join(appFolder, 'package.json'), 'utf8'))
const app = new App(appFolder, packageRecord, args)
const hasDisplay = Boolean(process.env.DISPLAY)
const systems: Record<string, NodeJS.Platform> = { windows: 'win32', mac: 'darwin', linux: 'linux' }
const os = systems[app.commandLine.getSwitchValue('os')] ?? process.platform

let browser: Browser | undefined
const runningBrowser = () => {
  if (!browser) throw new Error('Cannot create BrowserWindow before app is ready')
  return browser
}
const session = new Session(runningBrowser)

connectApplication({
  get name() {
    return app.name
  },
  os,
  isReady: () => app.isReady(),
  quit: () => app.quit(),
  windows: () => BrowserWindow.getAllWindows() as never[],
  focusedWindow: () => BrowserWindow.getFocusedWindow() as never,
})

connectWindows({
  contentsOptions: () => ({ browser: runningBrowser(), session, userAgent: userAgent() }),
  hasDisplay,
  pageProcess: {
    env: {},
    platform: process.platform,
    versions: { node: process.versions.node },
  },
  created(window) {
    window.webContents.on('render-process-gone', (_event, details) =>
      app.emit('render-process-gone', createEvent(), window.webContents, details),
    )
    app.emit('browser-window-created', createEvent(), window)
  },
  closed: () => app.windowClosed(),
  refusedToClose: () => app.cancelQuit(),
})

connectClipboard(
  browserClipboard(() => {
    const pages = WebContents.getAllWebContents().filter((page) => page.getURL())
    const focused = BrowserWindow.getFocusedWindow()?.webContents
    return pages.find((page) => page === focused) ?? pages[0]
  }),
)

interface SessionParts {
  cookies: Declared<Session['cookies'], Electron.Cookies>
  webRequest: Declared<Session['webRequest'], Electron.WebRequest>
}

const electron = {
  app: app satisfies Declared<App, Electron.App>,
  /** Only macOS has one. Its updater of other systems tells it all the same that it quits. */
  autoUpdater: new EventEmitter(),
  BrowserWindow: BrowserWindow satisfies new () => Declared<BrowserWindow, Electron.BrowserWindow>,
  clipboard,
  crashReporter,
  desktopCapturer,
  dialog,
  globalShortcut,
  ipcMain: ipcMain satisfies Declared<typeof ipcMain, Electron.IpcMain>,
  Menu,
  MenuItem,
  nativeImage: NativeImage,
  net,
  Notification,
  powerMonitor,
  protocol,
  safeStorage,
  screen,
  session: {
    defaultSession: session satisfies SessionParts & Declared<Session, Electron.Session>,
    /** Only requests that go past the browser name one. */
    fromPartition: () => ({}),
  },
  shell,
  systemPreferences,
  Tray,
  webContents: WebContents satisfies new (
    options: never,
  ) => Declared<WebContents, Electron.WebContents>,
}

/** What the browser can't show, for tests to look at and to answer. */
const standIn = {
  changeDisplays,
  clickItem,
  crashReporterOptions,
  mediaAccess,
  opened,
  openDialogs,
  openMenus,
  placePointer,
  pressShortcut,
  shownNotifications,
  trays,
  useTray,
}

let chromiumVersion = ''

function userAgent(): string {
  const chrome = `Chrome/${chromiumVersion.split('.')[0]}.0.0.0 Safari/537.36`
  return `Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) ${chrome}`
}

/** The browser notes its version down in its data, and tells it once it runs. */
async function findVersion(started: Browser): Promise<string> {
  try {
    return readFileSync(join(app.getPath('userData'), 'Last Version'), 'utf8')
  } catch {
    const { product } = await started.session.send('Browser.getVersion')
    return product.replace(/^.*\//, '')
  }
}

function startBrowser(): Browser {
  const started = new Browser({
    dataFolder: app.getPath('userData'),
    headless: !hasDisplay,
    screen: primaryDisplaySize(),
    debuggingPort: app.commandLine.getSwitchValue('remote-debugging-port'),
    switches: app.commandLine.appended,
  })
  const onLoss = () => {
    process.stderr.write('The browser has ended unexpectedly\n')
    process.exit(1)
  }
  started.on('exit', onLoss)
  app.endBrowser = () => {
    started.off('exit', onLoss)
    return started.close()
  }
  return started
}

const loadModule = Reflect.get(Module, '_load')
Reflect.set(Module, '_load', (request: string, ...rest: unknown[]) =>
  request === 'electron' ? electron : loadModule(request, ...rest),
)
Object.assign(process, {
  type: 'browser',
  resourcesPath: join(appFolder, 'node_modules', 'electron', 'dist', 'resources'),
  getSystemVersion: release,
})
if (process.env.ZV_SHELL_CONTROL) {
  openControl(process.env.ZV_SHELL_CONTROL, { electron, standIn })
}
if (hasDesktop()) {
  // There is no tray icon to click: whoever starts the application again gets its window back.
  app.on('second-instance', () => {
    const hasVisibleWindows = BrowserWindow.getAllWindows().some((window) => window.isVisible())
    app.emit('activate', createEvent(), hasVisibleWindows)
  })
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    // The application's own handler comes first, as it does in Electron.
    if (process.listenerCount(signal) === 1) app.quit()
  })
}

createRequire(join(appFolder, 'package.json'))(join(appFolder, packageRecord.main))

// The application's first turn is over: what it asked for before its start stands by now.
setImmediate(async () => {
  if (!app.ownsDataFolder()) {
    process.stderr.write('Another application is using this data folder\n')
    process.exit(1)
  }
  await waitForLastBrowser(app.getPath('userData'))
  browser = startBrowser()
  // Node loads this with its first use, for which there is time now: pages are asked for by requests.
  new Request('about:blank')
  chromiumVersion = await findVersion(browser)
  // A desktop may scale what it shows, which only the browser knows.
  const real = hasDisplay && parseDisplaySize(await browser.measureScreen())
  if (real) changeDisplays(real)
  app.becomeReady()
})
