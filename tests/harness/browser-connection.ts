import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { type Browser, type ConnectOverCDPTransport, chromium, type Page } from 'playwright-core'
import { WebSocket } from 'ws'

// A frame that is just loading as Playwright connects counts for it as the page's own navigation,
// whose end it would await before every action, in vain.
process.env.PLAYWRIGHT_SKIP_NAVIGATION_CHECK = '1'

/** Milliseconds: a slow or busy machine must not fail a test. */
const PATIENCE = 60_000

/** Connects to the application's browser, and leaves it as a person finds it. */
export async function connectBrowser(browserFolder: string): Promise<Browser> {
  const socket = new WebSocket(await findAddress(browserFolder), {
    perMessageDeflate: false,
    // Playwright loses pages where two messages come in one turn.
    allowSynchronousEvents: false,
  })
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject))
  const transport: ConnectOverCDPTransport = {
    send: (message) => socket.send(JSON.stringify(withoutFocusEmulation(message))),
    close: () => socket.close(),
  }
  socket.on('message', (text) => transport.onmessage?.(JSON.parse(text.toString())))
  socket.on('close', () => transport.onclose?.())
  const browser = await chromium.connectOverCDP(transport, { noDefaults: true, isLocal: true })
  for (const context of browser.contexts()) {
    context.setDefaultTimeout(PATIENCE)
    for (const page of context.pages()) rest(page)
    context.on('page', rest)
  }
  return browser
}

/** Bars that move beside voice rooms keep a good part of a core busy. A page may just be closing. */
const rest = (page: Page) => page.emulateMedia({ reducedMotion: 'reduce' }).catch(() => {})

/** Playwright would tell every page that it is visible and has the focus. */
function withoutFocusEmulation(message: { method?: string }) {
  return message.method === 'Emulation.setFocusEmulationEnabled'
    ? { ...message, params: { enabled: false } }
    : message
}

/** The browser chose a free port by itself and noted it down. */
async function findAddress(browserFolder: string) {
  const note = await readFile(join(browserFolder, 'DevToolsActivePort'), 'utf8')
  const [port, path] = note.split('\n')
  return `ws://127.0.0.1:${port}${path}`
}
