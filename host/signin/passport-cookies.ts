import type { CookiesSetDetails } from 'electron'
import { defaults } from '#common/config/table'

/** The end of a cookie that is to be deleted. */
export const LONG_AGO = 1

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
