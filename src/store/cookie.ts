import { getSetting } from '../services/settings'

const ATTRIBUTES = ['expires', 'max-age', 'path', 'domain', 'secure']

const config = {
  keypre: getSetting('COOKIE_PRE'),
  /** Every site of the platform shares its cookies. */
  domain: new URL(getSetting('MAIN_URL')).hostname.replace(/^www\./, ''),
}

/** The page's cookies. Their names carry the platform's prefix. */
export const cookie = {
  /** Null where there is no such cookie or it is empty. */
  get(key: string): string | null {
    return readCookie(makeCookieKey(key)) || null
  },

  /** `end` is a number of seconds, a date, or a date as cookies write it. */
  set(key: string, value: string, end?: number | string | Date, secure = false): boolean {
    if (!key || ATTRIBUTES.includes(key.toLowerCase())) return false
    // biome-ignore lint/suspicious/noDocumentCookie: the cookie store's own interface is asynchronous
    document.cookie = [
      `${makeCookieKey(key)}=${encodeURIComponent(value)}`,
      expiryPart(end),
      config.domain && `domain=${config.domain}`,
      'path=/',
      secure && 'secure',
    ]
      .filter(Boolean)
      .join('; ')
    return true
  },

  has(key: string): boolean {
    return readCookie(makeCookieKey(key)) !== undefined
  },

  /** @offered */
  remove(key: string): boolean {
    return this.has(key) && this.set(key, '', 'Thu, 01 Jan 1970 00:00:00 GMT')
  },

  /** @offered */
  config(name: keyof typeof config, value: string): void {
    if (name in config) config[name] = value
  },
}

function makeCookieKey(key: string): string {
  if (typeof key !== 'string' || !key) return ''
  return encodeURIComponent(key.startsWith(config.keypre) ? key : config.keypre + key)
}

/** By its whole name. */
export function readCookie(name: string): string | undefined {
  const entry = document.cookie.split('; ').find((text) => name && text.startsWith(`${name}=`))
  return entry && decodeURIComponent(entry.slice(name.length + 1))
}

function expiryPart(end?: number | string | Date): string | false {
  if (!end) return false
  if (end === Number.POSITIVE_INFINITY) return 'expires=Fri, 31 Dec 9999 23:59:59 GMT'
  if (typeof end === 'number') return `max-age=${end}`
  return `expires=${typeof end === 'string' ? end : end.toUTCString()}`
}
