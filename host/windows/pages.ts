import { readFile } from 'node:fs/promises'
import { basename, extname, join, resolve, sep } from 'node:path'
import { app, protocol } from 'electron'
import { onCaptchaHost } from '#common/captcha-host'
import { documentPolicy } from './document-policy'

const SCHEME = 'zvpages'

/** Development runs take the pages from the build tool's server, which keeps them current. */
const root = (!app.isPackaged && process.env.ZV_PAGE_SERVER) || `${SCHEME}://app`

export const mainPageAddress = `${root}/index.html`
export const subWindowAddress = `${root}/subwindow.html`

export const isOwnPage = (address: string) => address.startsWith(`${root}/`)

const originOf = (address: string) => /^[^:]+:\/\/[^/]*/.exec(address)?.[0]
export const isOwnOrigin = (address: string) => originOf(address) === originOf(root)
export const isCaptchaOrigin = (address: string) =>
  originOf(address) === originOf(onCaptchaHost(root))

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

/** The captcha's document has a host of its own; the scripts of all documents are found on both. */
const hostOf = (document: string) => (document === 'captcha.html' ? 'captcha' : 'app')

/** Answers with a file of the folder, whatever the address says. */
export async function servePage(folder: string, address: string): Promise<Response> {
  const { host, pathname } = new URL(address)
  try {
    const file = resolve(folder, `.${decodeURIComponent(pathname)}`)
    const name = basename(file)
    const isDocument = extname(file) === '.html'
    const isFound = isDocument ? host === hostOf(name) : host === 'app' || host === 'captcha'
    if (!isFound || !file.startsWith(folder + sep)) return notFound()
    const content = await readFile(file)
    return new Response(content, {
      headers: {
        ...(isDocument && { 'Content-Security-Policy': documentPolicy(name, String(content)) }),
        'Content-Type': contentTypes[extname(file)] ?? 'application/octet-stream',
        // Names of built assets carry a hash of their content; those of the documents stay.
        'Cache-Control': isDocument ? 'no-cache' : 'max-age=31536000, immutable',
      },
    })
  } catch {
    return notFound()
  }
}

const notFound = () => new Response('Not Found', { status: 404 })
