import { readFile } from 'node:fs/promises'
import { extname, join, resolve, sep } from 'node:path'
import { app, protocol } from 'electron'
import { hasCaptcha } from '#common/captcha-windows'
import type { WindowName } from '#common/ipc/window'
import { policyWithCaptcha } from './captcha-policy'

const SCHEME = 'zvpages'

/** Development runs take the pages from the build tool's server, which keeps them current. */
const root = (!app.isPackaged && process.env.ZV_PAGE_SERVER) || `${SCHEME}://app`

/** Marks the document of a window in which the captcha vendor's scripts run. */
const CAPTCHA = '?captcha'

export const mainPageAddress = `${root}/index.html`
export const subWindowAddress = (name: WindowName) =>
  `${root}/subwindow.html${hasCaptcha(name) ? CAPTCHA : ''}`

export const isOwnPage = (address: string) => address.startsWith(`${root}/`)

/** Must run before the application is ready. */
export function registerPageScheme() {
  const privileges = {
    standard: true,
    secure: true,
    supportFetchAPI: true,
    corsEnabled: true,
    stream: true,
    codeCache: true,
  }
  protocol.registerSchemesAsPrivileged([{ scheme: SCHEME, privileges }])
}

export function servePages() {
  const folder = join(app.getAppPath(), 'build', 'pages')
  protocol.handle(SCHEME, ({ url }) => servePage(folder, url))
}

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
  '.mp4': 'video/mp4',
  '.wasm': 'application/wasm',
}

/** Answers with a file of the folder, whatever the address says. */
export async function servePage(folder: string, address: string): Promise<Response> {
  const { host, pathname, search } = new URL(address)
  try {
    const file = resolve(folder, `.${decodeURIComponent(pathname)}`)
    if (host !== 'app' || !file.startsWith(folder + sep)) return notFound()
    const content = await readFile(file)
    return new Response(content, {
      headers: {
        ...(search === CAPTCHA && {
          'Content-Security-Policy': policyWithCaptcha(String(content)),
        }),
        'Content-Type': contentTypes[extname(file)] ?? 'application/octet-stream',
        // Names of built assets carry a hash of their content; those of the documents stay.
        'Cache-Control': file.endsWith('.html') ? 'no-cache' : 'max-age=31536000, immutable',
      },
    })
  } catch {
    return notFound()
  }
}

const notFound = () => new Response('Not Found', { status: 404 })
