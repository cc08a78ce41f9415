import type {
  BeforeSendResponse,
  OnBeforeSendHeadersListenerDetails,
  OnHeadersReceivedListenerDetails,
  Session,
} from 'electron'
import { defaults } from '#common/config/table'
import { isOwnAddress } from '#common/webapi/own-hosts'
import { env } from '../config/env'
import { isOwnOrigin } from '../windows/pages'
import { storePassportCookies } from './passport-cookies'

/** Only asks whether the user is signed in on the web, and leaves no cookies. */
const SIGN_IN_CHECK = '/japi/app/pc/auth/check'

/**
 * Lets the pages call the passport host, which is another site for them: their requests look like
 * those of its own pages, and its cookies are stored so that later requests have them. Pages of others
 * stand in frames of the same windows: what they send stays theirs, and the passport refuses it.
 */
export function asOfPassport(request: OnBeforeSendHeadersListenerDetails): BeforeSendResponse {
  const { url, requestHeaders, initiatorOrigin } = request
  if (isForeign(initiatorOrigin)) return {}
  const isCheck = url.includes(SIGN_IN_CHECK)
  const passport = env.PASSPORT_HOST.replace(/^https:/, new URL(url).protocol)
  return {
    requestHeaders: {
      ...requestHeaders,
      Referer: `${passport}/${isCheck ? 'index/login' : ''}`,
      'Sec-Fetch-Mode': isCheck ? 'cors' : 'no-cors',
      'Sec-Fetch-Site': 'same-site',
    },
  }
}

/** Of all answers those of the passport bring such cookies. */
export async function keepPassportCookies(
  session: Session,
  answer: OnHeadersReceivedListenerDetails,
) {
  const { url, responseHeaders = {}, initiatorOrigin } = answer
  const isOfPassport = passportHosts().includes(new URL(url).host.replace(/^local\./, ''))
  if (!isOfPassport || url.includes(SIGN_IN_CHECK) || isForeign(initiatorOrigin)) return
  const texts = Object.entries(responseHeaders)
    .filter(([name]) => name.toLowerCase() === 'set-cookie')
    .flatMap(([, values]) => values)
  await storePassportCookies(session, texts)
}

/** Requests that no page began have no origin. */
function isForeign(origin: string | undefined): boolean {
  return origin !== undefined && !isOwnOrigin(origin) && !isOwnAddress(origin, env)
}

const passportHosts = () =>
  [defaults.PASSPORT_HOST, env.PASSPORT_HOST].map((base) => new URL(base).host)

export function passportPatterns(): string[] {
  const addresses = new Set(
    passportHosts().flatMap((host) =>
      ['http://', 'https://', 'http://local.', 'https://local.'].map((start) => `${start}${host}`),
    ),
  )
  // A host that is only a number, as while developing, has no subdomains.
  return [...addresses].filter((address) => URL.canParse(address)).map((base) => `${base}/*`)
}
