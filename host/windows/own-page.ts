import { shell, type WebContents } from 'electron'
import { PRESSED } from '#common/ipc/window'
import { logger } from '../logs/logger'

/** Keeps a window on its page: what the page opens beside itself goes to the system's browser. */
export function keepToPage(webContents: WebContents, address: string) {
  webContents.on('will-navigate', (event) => {
    if (!event.url.startsWith(address)) event.preventDefault()
  })
  webContents.on('will-redirect', (event) => {
    if (event.isMainFrame) event.preventDefault()
  })
  let isPressed = false
  webContents.on('ipc-message', (_event, channel) => {
    if (channel === PRESSED) isPressed = true
  })
  webContents.setWindowOpenHandler(({ url }) => {
    // Framed pages also ask for windows that nobody wants.
    if (isPressed) openInBrowser(url)
    isPressed = false
    return { action: 'deny' }
  })
}

/** Whoever clicks the same link again sooner wants it once. */
const PAUSE = 1000
let last = { address: '', time: Number.NEGATIVE_INFINITY }

/** The address may come from a chat message: other schemes could start programs. */
function openInBrowser(address: string) {
  const url = URL.parse(address)
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') return
  const time = performance.now()
  if (url.href === last.address && time - last.time < PAUSE) return
  last = { address: url.href, time }
  shell.openExternal(url.href).catch((error) => logger.error('[openExternal]', error))
}
