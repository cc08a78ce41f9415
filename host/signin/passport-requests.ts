import type { Session } from 'electron'
import { defaults } from '#common/config/table'
import { isOwnAddress } from '#common/webapi/own-hosts'
import { env } from '../config/env'
import { isForeignDrawing } from '../windows/foreign-drawings'
import { isOwnOrigin } from '../windows/pages'
import { storePassportCookies } from './passport-cookies'

/** Only asks whether the user is signed in on the web, and leaves no cookies. */
const SIGN_IN_CHECK = '/japi/app/pc/auth/check'

const WEB = ['http://*/*', 'https://*/*']

/**
 * Lets the pages call the passport host, which is another site for them: their requests look like
 * those of its own pages, and its cookies are stored so that later requests have them. Pages of others
 * stand in frames of the same windows: what they send stays theirs, and the passport refuses it.
 */
export function interceptRequest(session: Session) {
  const { webRequest } = session
  const addresses = passportAddresses()
  const filter = { urls: addresses.map((address) => `${address}*`) }
  const isOfPassport = (url: string) => addresses.some((address) => url.startsWith(address))

  webRequest.onBeforeSendHeaders(filter, ({ url, requestHeaders, initiatorOrigin }, proceed) => {
    if (isForeign(initiatorOrigin)) return proceed({})
    const isCheck = url.includes(SIGN_IN_CHECK)
    const passport = env.PASSPORT_HOST.replace(/^https:/, new URL(url).protocol)
    proceed({
      requestHeaders: {
        ...requestHeaders,
        Referer: `${passport}/${isCheck ? 'index/login' : ''}`,
        'Sec-Fetch-Mode': isCheck ? 'cors' : 'no-cors',
        'Sec-Fetch-Site': 'same-site',
      },
    })
  })

  // Electron keeps one listener for all answers.
  webRequest.onHeadersReceived({ urls: WEB }, async (details, proceed) => {
    const { url, responseHeaders = {}, initiatorOrigin } = details
    if (isForeignDrawing(details)) return proceed({ cancel: true })
    if (!isOfPassport(url) || isForeign(initiatorOrigin)) return proceed({})
    const texts = Object.entries(responseHeaders)
      .filter(([name]) => name.toLowerCase() === 'set-cookie')
      .flatMap(([, values]) => values)
    if (!url.includes(SIGN_IN_CHECK)) await storePassportCookies(session, texts)
    proceed({})
  })
}

/** Requests that no page began have no origin. */
function isForeign(origin: string | undefined): boolean {
  return origin !== undefined && !isOwnOrigin(origin) && !isOwnAddress(origin, env)
}

function passportAddresses(): string[] {
  const hosts = [defaults.PASSPORT_HOST, env.PASSPORT_HOST].map((base) => new URL(base).host)
  const addresses = new Set(
    hosts.flatMap((host) =>
      ['http://', 'https://', 'http://local.', 'https://local.'].map((start) => `${start}${host}`),
    ),
  )
  // A host that is only a number, as while developing, has no subdomains.
  return [...addresses].filter((address) => URL.canParse(address)).map((base) => `${base}/`)
}
