import type Protocol from 'devtools-protocol'
import type { Session as BrowserSession } from './browser/devtools'
import { throwLater } from './event'
import { askProtocol, fromBrowserAddress, schemePatterns } from './protocol'
import type { Hook, Session } from './session'
import { parseSetCookie } from './set-cookie'

type Paused = Protocol.Fetch.RequestPausedEvent

/** What a window knows of its page's requests. */
export interface Requests {
  /** Whether the page may load this document; the window's own orders always may. */
  allows(request: Paused): boolean
  /** The origin of the document in whose name a frame asks. */
  originOf(frameId: string): string
}

/**
 * Lets the application take part in a page's requests. Only requests that it has a say in are
 * paused: the browser's cache goes on working for all others.
 */
export function watchRequests(
  page: BrowserSession,
  session: Session,
  contentsId: number,
  requests: Requests,
): void {
  const cookies = new SetCookies(page)

  const enable = () => {
    const { beforeSendHeaders, headersReceived } = session.webRequest
    if (headersReceived) cookies.watch()
    page.tell('Fetch.enable', {
      patterns: [
        { urlPattern: '*', resourceType: 'Document' },
        ...schemePatterns().map((urlPattern) => ({ urlPattern })),
        ...(beforeSendHeaders?.patterns ?? []).map((urlPattern) => ({ urlPattern })),
        ...(headersReceived?.patterns ?? []).map((urlPattern) => ({
          urlPattern,
          requestStage: 'Response' as const,
        })),
      ],
    })
  }

  const details = ({ request, requestId, resourceType, frameId }: Paused) => ({
    id: Number.parseInt(requestId.replace(/\D/g, ''), 10),
    url: fromBrowserAddress(request.url),
    method: request.method,
    webContentsId: contentsId,
    resourceType: resourceType === 'Document' ? 'mainFrame' : resourceType.toLowerCase(),
    referrer: request.headers.Referer ?? '',
    initiatorOrigin: requests.originOf(frameId),
    timestamp: Date.now(),
    frameId,
  })

  async function fulfil(paused: Paused, response: Response): Promise<void> {
    const body = Buffer.from(await response.arrayBuffer())
    await page.send('Fetch.fulfillRequest', {
      requestId: paused.requestId,
      responseCode: response.status,
      responseHeaders: [...response.headers].map(([name, value]) => ({ name, value })),
      body: body.toString('base64'),
    })
  }

  async function beforeRequest(paused: Paused): Promise<void> {
    const { requestId, request } = paused
    if (paused.resourceType === 'Document' && !requests.allows(paused)) {
      return void (await page.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }))
    }
    const hasBody = request.method !== 'GET' && request.method !== 'HEAD'
    const own = askProtocol(request.url, {
      method: request.method,
      headers: request.headers,
      body: hasBody ? request.postData : undefined,
    })
    if (own) return fulfil(paused, await own)

    const hook = session.webRequest.beforeSendHeaders
    if (!hook?.patterns.some((pattern) => matchesPattern(pattern, request.url))) {
      return void (await page.send('Fetch.continueRequest', { requestId }))
    }
    const requestHeaders = { ...request.headers }
    const answer = await ask(hook, { ...details(paused), requestHeaders })
    if (answer.cancel) {
      return void (await page.send('Fetch.failRequest', {
        requestId,
        errorReason: 'BlockedByClient',
      }))
    }
    await page.send('Fetch.continueRequest', {
      requestId,
      headers: answer.requestHeaders && toEntries(answer.requestHeaders),
    })
  }

  async function headersReceived(paused: Paused): Promise<void> {
    const { requestId, responseStatusCode = 200, responseStatusText = '' } = paused
    const hook = session.webRequest.headersReceived
    if (paused.responseErrorReason || !hook) {
      return void (await page.send('Fetch.continueRequest', { requestId }))
    }
    const headers: Record<string, string[]> = {}
    for (const { name, value } of paused.responseHeaders ?? []) {
      if (name.toLowerCase() !== 'set-cookie') headers[name] = [...(headers[name] ?? []), value]
    }
    const given = await cookies.of(paused)
    const answer = await ask(hook, {
      ...details(paused),
      statusCode: responseStatusCode,
      statusLine: `HTTP/1.1 ${responseStatusCode} ${responseStatusText}`.trim(),
      responseHeaders: { ...headers, ...given },
    })
    if (answer.cancel) {
      return void (await page.send('Fetch.failRequest', {
        requestId,
        errorReason: 'BlockedByClient',
      }))
    }
    const changed = Object.entries(answer.responseHeaders ?? {})
      .filter(([name]) => name.toLowerCase() === 'set-cookie')
      .flatMap(([, lines]) => lines)
      .filter((line) => !Object.values(given).flat().includes(line))
      .map((line) => parseSetCookie(line, paused.request.url))
      .filter((cookie) => cookie !== undefined)
    // The browser took the cookies before it paused the response, and takes none from the answer.
    if (changed.length > 0) await page.send('Network.setCookies', { cookies: changed })
    await page.send('Fetch.continueResponse', {
      requestId,
      ...(answer.responseHeaders && {
        responseCode: responseStatusCode,
        responsePhrase: responseStatusText || undefined,
        responseHeaders: toEntries(answer.responseHeaders),
      }),
    })
  }

  page.on('Fetch.requestPaused', (paused) => {
    const answered = paused.responseStatusCode !== undefined || paused.responseErrorReason
    // A request whose page has gone can't be answered any more.
    const handled = answered ? headersReceived(paused) : beforeRequest(paused)
    handled.catch(() => page.tell('Fetch.continueRequest', { requestId: paused.requestId }))
  })
  enable()
  session.webRequest.on('change', enable)
  page.ended.then(() => session.webRequest.off('change', enable))
}

function ask<Answer extends object>(
  { listener }: Hook<(details: never, callback: (answer: Answer) => void) => void>,
  details: object,
): Promise<Answer> {
  return new Promise((resolve) => {
    try {
      listener(details as never, resolve)
    } catch (error) {
      throwLater(error)
      resolve({} as Answer)
    }
  })
}

function toEntries(headers: Record<string, string | string[]>): Protocol.Fetch.HeaderEntry[] {
  return Object.entries(headers).flatMap(([name, values]) =>
    [values].flat().map((value) => ({ name, value })),
  )
}

function matchesPattern(pattern: string, url: string): boolean {
  const source = pattern
    .replace(/[.+^${}()|[\]\\]/g, '\\$&')
    .replace(/\*/g, '.*')
    .replace(/\?/g, '.')
  return new RegExp(`^${source}$`).test(url)
}

/** The lines under the name that the server gave the header, or nothing. */
type SetCookieHeader = Record<string, string[]>

/** So many answers to a page, and the browser forgets its copies of what they brought. */
const COPIES = 20

/**
 * A paused response comes without its cookies: a network event of the same request has them. While the
 * browser tells of them it also copies every picture that the page lets go, and holds it up with
 * thousands at once. Asked for the events again, it begins without them.
 */
class SetCookies {
  private readonly known = new Map<string, SetCookieHeader>()
  private readonly waiting = new Map<string, (header: SetCookieHeader) => void>()
  private watching = false
  private answers = 0

  constructor(private readonly page: BrowserSession) {}

  watch(): void {
    if (this.watching) return
    this.watching = true
    this.page.on('Network.responseReceivedExtraInfo', ({ requestId, headers }) => {
      const header = Object.fromEntries(
        Object.entries(headers)
          .filter(([name]) => name.toLowerCase() === 'set-cookie')
          .map(([name, text]) => [name, text.split('\n')]),
      )
      const waiting = this.waiting.get(requestId)
      this.waiting.delete(requestId)
      if (waiting) waiting(header)
      else this.known.set(requestId, header)
    })
    this.page.on('Network.loadingFinished', ({ requestId }) => {
      this.known.delete(requestId)
      this.answers += 1
      if (this.answers % COPIES === 0) this.askForEvents()
    })
    this.page.on('Network.loadingFailed', ({ requestId }) => this.known.delete(requestId))
    this.askForEvents()
  }

  private askForEvents(): void {
    this.page.tell('Network.enable', { maxTotalBufferSize: 0 })
  }

  async of({ networkId }: Paused): Promise<SetCookieHeader> {
    if (!networkId) return {}
    const known = this.known.get(networkId)
    this.known.delete(networkId)
    if (known) return known
    return new Promise((resolve) => {
      this.waiting.set(networkId, resolve)
      // A response from the cache has no such event.
      setTimeout(() => {
        if (this.waiting.delete(networkId)) resolve({})
      }, 100).unref()
    })
  }
}
