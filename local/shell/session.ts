import { EventEmitter } from 'node:events'
import type Protocol from 'devtools-protocol'
import type { Browser } from './browser/browser'
import { Permissions } from './permissions'

type BeforeSendHeaders = (
  details: Electron.OnBeforeSendHeadersListenerDetails,
  callback: (response: Electron.BeforeSendResponse) => void,
) => void
type HeadersReceived = (
  details: Electron.OnHeadersReceivedListenerDetails,
  callback: (response: Electron.HeadersReceivedResponse) => void,
) => void

export interface Hook<Listener> {
  patterns: string[]
  listener: Listener
}

/** The hooks that the application laid over its windows' requests: one for each event. */
class WebRequest extends EventEmitter<{ change: [] }> {
  beforeSendHeaders?: Hook<BeforeSendHeaders>
  headersReceived?: Hook<HeadersReceived>

  constructor() {
    super()
    // Every page and frame listens.
    this.setMaxListeners(0)
  }

  onBeforeSendHeaders(
    ...args: [Electron.WebRequestFilter, BeforeSendHeaders | null] | [BeforeSendHeaders | null]
  ) {
    this.beforeSendHeaders = toHook(args)
    this.emit('change')
  }

  onHeadersReceived(
    ...args: [Electron.WebRequestFilter, HeadersReceived | null] | [HeadersReceived | null]
  ) {
    this.headersReceived = toHook(args)
    this.emit('change')
  }
}

function toHook<Listener>(
  args: [Electron.WebRequestFilter, Listener | null] | [Listener | null],
): Hook<Listener> | undefined {
  const [filter, listener] = args.length === 2 ? args : [undefined, args[0]]
  if (!listener) return undefined
  const patterns = filter?.urls.length ? filter.urls : ['*']
  return { listener, patterns: patterns.map((url) => (url === '<all_urls>' ? '*' : url)) }
}

const SAME_SITE = { Strict: 'strict', Lax: 'lax', None: 'no_restriction' } as const

class Cookies extends EventEmitter {
  constructor(private readonly browser: () => Browser) {
    super()
  }

  async get(filter: Electron.CookiesGetFilter): Promise<Electron.Cookie[]> {
    const { cookies } = await this.browser().session.send('Storage.getCookies')
    return cookies.filter((cookie) => matches(cookie, filter)).map(toElectron)
  }

  async set(details: Electron.CookiesSetDetails): Promise<void> {
    const sameSite = { strict: 'Strict', lax: 'Lax', no_restriction: 'None' } as const
    await this.browser().session.send('Storage.setCookies', {
      cookies: [
        {
          name: details.name ?? '',
          value: details.value ?? '',
          url: details.url,
          domain: details.domain,
          path: details.path,
          secure: details.secure,
          httpOnly: details.httpOnly,
          expires: details.expirationDate,
          sameSite:
            details.sameSite && details.sameSite !== 'unspecified'
              ? sameSite[details.sameSite]
              : undefined,
        },
      ],
    })
  }

  async remove(url: string, name: string): Promise<void> {
    for (const cookie of await this.get({ url, name })) {
      await this.set({
        url,
        name,
        domain: cookie.hostOnly ? undefined : cookie.domain,
        path: cookie.path,
        value: '',
        expirationDate: 1,
      })
    }
  }

  async flushStore(): Promise<void> {}
}

function matches(cookie: Protocol.Network.Cookie, filter: Electron.CookiesGetFilter): boolean {
  const domain = cookie.domain.replace(/^\./, '')
  const within = (host: string) => host === domain || host.endsWith(`.${domain}`)
  if (filter.name !== undefined && filter.name !== cookie.name) return false
  if (filter.path !== undefined && filter.path !== cookie.path) return false
  if (filter.secure !== undefined && filter.secure !== cookie.secure) return false
  if (filter.session !== undefined && filter.session !== cookie.session) return false
  if (filter.domain !== undefined) {
    const wanted = filter.domain.replace(/^\./, '')
    if (domain !== wanted && !domain.endsWith(`.${wanted}`)) return false
  }
  if (!filter.url) return true
  const { hostname, pathname, protocol } = new URL(filter.url)
  return (
    (cookie.domain.startsWith('.') ? within(hostname) : hostname === domain) &&
    pathname.startsWith(cookie.path) &&
    (!cookie.secure || protocol === 'https:' || isLoopback(hostname))
  )
}

/** The browser trusts the own machine like a secure connection. */
function isLoopback(hostname: string): boolean {
  return hostname === 'localhost' || hostname.endsWith('.localhost') || hostname === '127.0.0.1'
}

function toElectron(cookie: Protocol.Network.Cookie): Electron.Cookie {
  return {
    name: cookie.name,
    value: cookie.value,
    domain: cookie.domain,
    hostOnly: !cookie.domain.startsWith('.'),
    path: cookie.path,
    secure: cookie.secure,
    httpOnly: cookie.httpOnly,
    session: cookie.session,
    ...(cookie.session ? {} : { expirationDate: cookie.expires }),
    sameSite: cookie.sameSite ? SAME_SITE[cookie.sameSite] : 'unspecified',
  }
}

/** All windows share one session, as they do in an application that names no partition. */
export class Session {
  readonly webRequest = new WebRequest()
  readonly cookies: Cookies
  readonly permissions = new Permissions()

  constructor(private readonly browser: () => Browser) {
    this.cookies = new Cookies(browser)
  }

  /** The browser can only drop its whole cache, which costs no more than loading it again. */
  async clearData({ dataTypes }: Electron.ClearDataOptions = {}): Promise<void> {
    if (dataTypes?.join() !== 'cache') throw new Error('Only the cache can be cleared here')
    await this.browser().clearCache()
  }

  setPermissionCheckHandler(handler: Permissions['check']): void {
    this.permissions.check = handler
  }

  setPermissionRequestHandler(handler: Permissions['request']): void {
    this.permissions.request = handler
  }
}
