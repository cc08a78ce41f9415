import type Protocol from 'devtools-protocol'

const SAME_SITE = { strict: 'Strict', lax: 'Lax', none: 'None' } as const

/** Reads one Set-Cookie line that a server sent for this address. */
export function parseSetCookie(
  line: string,
  url: string,
  now = Date.now(),
): Protocol.Network.CookieParam | undefined {
  const [pair = '', ...parts] = line.split(';').map((part) => part.trim())
  const equals = pair.indexOf('=')
  if (equals < 1) return undefined
  const attributes = new Map(
    parts.map((part) => {
      const [name = '', ...value] = part.split('=')
      return [name.trim().toLowerCase(), value.join('=').trim()]
    }),
  )
  const maxAge = Number.parseInt(attributes.get('max-age') ?? '', 10)
  const date = Date.parse(attributes.get('expires') ?? '')
  const expires = Number.isNaN(maxAge) ? date / 1000 : now / 1000 + maxAge
  const sameSite = attributes.get('samesite')?.toLowerCase() ?? ''
  return {
    name: pair.slice(0, equals).trim(),
    value: pair.slice(equals + 1).trim(),
    url,
    domain: attributes.get('domain') || undefined,
    path: attributes.get('path') || undefined,
    secure: attributes.has('secure'),
    httpOnly: attributes.has('httponly'),
    // The protocol takes 0 for a session cookie, and a cookie of the past is removed.
    ...(Number.isNaN(expires) ? {} : { expires: Math.max(1, expires) }),
    ...(sameSite in SAME_SITE ? { sameSite: SAME_SITE[sameSite as keyof typeof SAME_SITE] } : {}),
  }
}
