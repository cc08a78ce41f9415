import type { CookiesSetDetails, Session } from 'electron'
import { defaults } from '#common/config/table'
import { logger } from '../logs/logger'
import { storage } from '../store/storage'

/** The end of a cookie that is to be deleted. */
export const LONG_AGO = 1

export async function storePassportCookies({ cookies }: Session, texts: string[]) {
  await Promise.all(
    texts.map(async (text) => {
      const cookie = setCookieStringToDetails(text)
      if (!cookie) return
      try {
        // A sign-out may come before the browser has it.
        await Promise.all([cookies.set(cookie), remember(cookie)])
        await cookies.flushStore()
      } catch (error) {
        logger.error(`The cookie ${cookie.name} could not be stored`, error)
      }
    }),
  )
}

/** Whoever signs out does so on the platform's pages too, also where the passport can't be reached. */
export async function dropPassportCookies({ cookies }: Session) {
  const known = storage.get('passportCookies')
  if (known.length === 0) return
  try {
    storage.forget('passportCookies')
    await Promise.all(known.map((cookie) => cookies.set({ ...cookie, expirationDate: LONG_AGO })))
    await cookies.flushStore()
  } catch (error) {
    logger.error('The cookies of the passport', error)
  }
}

/** The platform's other sites have cookies in the same places, which a sign-out leaves alone. */
async function remember({ value: _, expirationDate: __, ...cookie }: CookiesSetDetails) {
  const known = storage.get('passportCookies')
  const isSame = ({ name, url, path }: CookiesSetDetails) =>
    name === cookie.name && url === cookie.url && path === cookie.path
  if (!known.some(isSame)) storage.set('passportCookies', [...known, cookie])
}

/**
 * Reads a Set-Cookie text of the passport host; without a name there is no cookie. The passport is
 * another site for our pages, so the cookie has to be one that is sent across sites.
 */
export function setCookieStringToDetails(text: string): CookiesSetDetails | undefined {
  const [cookie, ...rest] = text.split(';').map(splitPair)
  if (!cookie?.name) return undefined
  const attributes = new Map(rest.map(({ name, value }) => [name.toLowerCase(), value]))
  const domain = attributes.get('domain')
  return {
    ...cookie,
    url: domain ? `https://${domain.replace(/^https?:\/\/|\/$/g, '')}/` : `${defaults.MAIN_URL}/`,
    domain,
    path: attributes.get('path'),
    httpOnly: attributes.has('httponly'),
    secure: true,
    sameSite: 'no_restriction',
    expirationDate: findEnd(attributes),
  }
}

/** A cookie that ends in the past is deleted; one with a later date lasts for the session. */
function findEnd(attributes: Map<string, string>): number | undefined {
  const maxAge = Number.parseInt(attributes.get('max-age') ?? '', 10)
  if (!Number.isNaN(maxAge)) return Math.floor(Date.now() / 1000) + maxAge
  return Date.parse(attributes.get('expires') ?? '') <= Date.now() ? LONG_AGO : undefined
}

function splitPair(text: string) {
  const [name = '', ...value] = text.split('=')
  return { name: name.trim(), value: value.join('=').trim() }
}
