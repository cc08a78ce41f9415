import { createHash } from 'node:crypto'
import { env } from '../config/env'

/** Lets a document run its own scripts and those of the captcha vendor, and no others. */
export function policyWithCaptcha(html: string): string {
  const inline = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code = '']) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  )
  const vendor = [env.CAPTCHA_SCRIPT_URL, env.CAPTCHA_V4_SCRIPT_URL, env.CAPTCHA_API_URL]
  const origins = new Set(vendor.map((address) => new URL(address).origin))
  return `script-src 'self' ${[...inline, ...origins].join(' ')}; object-src 'none'; base-uri 'none'`
}
