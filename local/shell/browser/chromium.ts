import { type ChildProcess, spawn } from 'node:child_process'
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  statfsSync,
  unlinkSync,
  writeFileSync,
} from 'node:fs'
import { hostname } from 'node:os'
import { delimiter, join } from 'node:path'
import { createInterface } from 'node:readline'
import type { Readable } from 'node:stream'
import { setTimeout as wait } from 'node:timers/promises'
import type { DisplaySize } from '../screen'
import { DevTools } from './devtools'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The program itself, which Debian's command starts after a dozen others. */
const DEBIAN_PROGRAM = '/usr/lib/chromium/chromium'

function findChromium(): string {
  if (process.env.ZV_CHROMIUM) return process.env.ZV_CHROMIUM
  if (existsSync(DEBIAN_PROGRAM)) return DEBIAN_PROGRAM
  for (const name of NAMES) {
    for (const folder of (process.env.PATH ?? '').split(delimiter)) {
      const path = join(folder, name)
      try {
        accessSync(path, constants.X_OK)
        return path
      } catch {}
    }
  }
  throw new Error(`No Chromium found on PATH (looked for ${NAMES.join(', ')})`)
}

/**
 * The browser draws no frame of its own, keeps neither passwords nor what people type, as Electron
 * doesn't, and lets pages use cookies of the platform's sites.
 */
const PREFERENCES = {
  browser: { custom_chrome_frame: false },
  credentials_enable_service: false,
  autofill: { profile_enabled: false },
  profile: { cookie_controls_mode: 0 },
  translate: { enabled: false },
}

const SWITCHES = [
  '--no-first-run',
  '--no-default-browser-check',
  '--no-service-autorun',
  '--test-type',
  '--password-store=basic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-component-extensions-with-background-pages',
  '--disable-default-apps',
  '--disable-extensions',
  '--disable-field-trial-config',
  '--disable-search-engine-choice-screen',
  '--disable-session-crashed-bubble',
  '--disable-sync',
  '--hide-crash-restore-bubble',
  // Each process of its own costs a start more than the windows that it serves.
  '--disable-breakpad',
  '--in-process-gpu',
  '--enable-features=NetworkServiceInProcess2',
  `--disable-features=${[
    'Translate',
    'MediaRouter',
    'OptimizationHints',
    'DialMediaRouteProvider',
    'GlobalMediaControls',
    'SpareRendererForSitePerProcess',
    'AudioServiceOutOfProcess',
  ]}`,
]

/**
 * Windows start where nobody looks, until they are shown: off the screen, and on another desktop
 * where the window manager would bring them back.
 */
const OUT_OF_SIGHT = ['--window-position=-20000,-20000', '--window-workspace=3']

/**
 * The first window belongs to the shell: it stays hidden, keeps the browser alive and opens the
 * application's windows. By its title it is told from all other windows of the display.
 */
export const KEEPER_TITLE = `shell-${process.pid}`

export const titlePage = (title: string) => `data:text/html,<title>${title}</title>`

/** Most of what Chromium writes is about parts of the machine that the application doesn't use. */
const WORTH_TELLING = /^DevTools listening|Missing X server|No usable sandbox/

/** Containers often have too little for the pictures that pages exchange with the browser. */
function hasSharedMemory(): boolean {
  try {
    const { bavail, bsize } = statfsSync('/dev/shm')
    return bavail * bsize > 1024 ** 3
  } catch {
    return false
  }
}

export interface ChromiumOptions {
  dataFolder: string
  headless: boolean
  screen: DisplaySize
  debuggingPort?: string
  /** What the application itself appended to its command line. */
  switches: string[]
}

export interface Chromium {
  process: ChildProcess
  devTools: DevTools
  /** Asks the running browser for a window without controls; it appears with this address. */
  openAppWindow(address: string): void
}

/** The browser of a killed application takes a moment to end, and would take over the next start. */
export async function waitForLastBrowser(dataFolder: string): Promise<void> {
  const lock = join(dataFolder, 'SingletonLock')
  for (let attempt = 0; attempt < 100; attempt++) {
    try {
      // The link's target is the machine's name and the process.
      const [, machine, pid] = /^(.*)-(\d+)$/.exec(readlinkSync(lock)) ?? []
      // The folder is one machine's, which has got another name since: Chromium would take it for two,
      // and not start.
      if (machine !== hostname()) unlinkSync(lock)
      process.kill(Number(pid), 0)
    } catch {
      return
    }
    await wait(20)
  }
}

/** Chromium keeps its own in the same file, and under `browser` a place for each window ever opened. */
function preparePreferences(folder: string, headless: boolean): void {
  const file = join(folder, 'Preferences')
  let known: { profile?: object } = {}
  try {
    known = JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    mkdirSync(folder, { recursive: true })
  }
  const profile = { ...known.profile, ...PREFERENCES.profile }
  // Electron asks as well, and nothing else would tell that a file was saved.
  const download = { prompt_for_download: !headless }
  writeFileSync(file, JSON.stringify({ ...known, ...PREFERENCES, profile, download }))
}

/** Chromium counts a screen's size in device pixels. */
const screenInfo = ({ width, height, scale = 1 }: DisplaySize) =>
  `--screen-info={${Math.round(width * scale)}x${Math.round(height * scale)} devicePixelRatio=${scale}}`

export function startChromium(options: ChromiumOptions): Chromium {
  const { dataFolder, headless, screen } = options
  preparePreferences(join(dataFolder, 'Default'), headless)
  // Without a graphics card it is of no use, and a damaged one ends the browser at every start.
  rmSync(join(dataFolder, 'GPUPersistentCache'), { recursive: true, force: true })
  const executable = findChromium()
  const shared = [
    `--user-data-dir=${dataFolder}`,
    ...SWITCHES,
    // As root Chromium refuses to start with its sandbox.
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ...(hasSharedMemory() ? [] : ['--disable-dev-shm-usage']),
  ]
  const child = spawn(
    executable,
    [
      '--remote-debugging-pipe',
      ...shared,
      ...(options.debuggingPort ? [`--remote-debugging-port=${options.debuggingPort}`] : []),
      ...(headless
        ? ['--headless', screenInfo(screen), '--use-fake-device-for-media-stream']
        : ['--ozone-platform=x11', ...OUT_OF_SIGHT]),
      ...options.switches,
      `--app=${titlePage(KEEPER_TITLE)}`,
    ],
    // A process group of its own: an interrupt at the terminal is the application's to handle.
    // The browser ends by itself when the pipe closes, however this process ended.
    { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'], detached: true },
  )
  child.on('error', (error) => process.stderr.write(`Chromium can't start: ${error.message}\n`))
  const [, , complaints, orders, answers] = child.stdio
  if (!complaints || !orders || !answers || !('write' in orders) || !('read' in answers)) {
    throw new Error('The browser started without its pipes')
  }
  createInterface({ input: complaints as Readable }).on('line', (line) => {
    if (WORTH_TELLING.test(line)) process.stderr.write(`${line}\n`)
  })
  return {
    process: child,
    devTools: new DevTools(orders, answers),
    openAppWindow(address) {
      // Where the browser has just ended, this start becomes a browser of its own. It needs a pipe
      // as well, to end with this process.
      spawn(executable, ['--remote-debugging-pipe', ...shared, `--app=${address}`], {
        stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
        detached: true,
      }).unref()
    },
  }
}
