import { createHash } from 'node:crypto'
import { env } from '../config/env'

const FOR_ALL = [`object-src 'none'`, `base-uri 'none'`]

/**
 * The main page takes no text as code or markup, but from the policies named here: `icons` draws
 * the icon sprite, `default` lets libraries start workers from blobs of their own, and the editor
 * has one for what is pasted. Nor does it draw a picture from a text: strangers could send drawings in
 * their messages that the host never sees.
 */
const FOR_MAIN_PAGE = [
  `img-src 'self' http: https: blob:`,
  `worker-src 'self' blob:`,
  `require-trusted-types-for 'script'`,
  'trusted-types icons default ProseMirrorClipboard',
]

/** What the document may run: its own scripts. Pictures, calls and frames go to many hosts. */
export function documentPolicy(name: string, html: string): string {
  const inline = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code = '']) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  )
  const isCaptcha = name === 'captcha.html'
  const vendor = isCaptcha ? captchaVendor() : []
  const scripts = ['script-src', `'self'`, ...inline, ...vendor].join(' ')
  return [
    scripts,
    ...FOR_ALL,
    // From such a frame a page of others would reach the window's own document, and its bridge.
    ...(isCaptcha ? [] : [`frame-ancestors 'none'`]),
    ...(name === 'index.html' ? FOR_MAIN_PAGE : []),
  ].join('; ')
}

function captchaVendor() {
  const addresses = [env.CAPTCHA_SCRIPT_URL, env.CAPTCHA_V4_SCRIPT_URL, env.CAPTCHA_API_URL]
  return new Set(addresses.map((address) => new URL(address).origin))
}
