/**
 * Schemes of the application's own. The browser knows none of them, so that each host of a scheme
 * appears to pages as an https origin, which gives them the rights of a secure page.
 */
const schemes = new Set<string>()
const handlers = new Map<string, (request: Request) => Response | Promise<Response>>()

const SUFFIX = '.test'

/** The address under which the browser asks for a page of one of the application's schemes. */
export function toBrowserAddress(address: string): string {
  const [, scheme, host, rest] = address.match(/^([a-z][a-z0-9+.-]*):\/\/([^/?#]*)(.*)$/is) ?? []
  if (!scheme || !schemes.has(scheme.toLowerCase())) return address
  return `https://${host}.${scheme.toLowerCase()}${SUFFIX}${rest || '/'}`
}

export function fromBrowserAddress(address: string): string {
  for (const scheme of schemes) {
    const [, host, rest] = address.match(/^https:\/\/([^/?#]*)(.*)$/s) ?? []
    const ending = `.${scheme}${SUFFIX}`
    if (host?.endsWith(ending)) return `${scheme}://${host.slice(0, -ending.length)}${rest}`
  }
  return address
}

export function schemePatterns(): string[] {
  return [...handlers.keys()].map((scheme) => `https://*.${scheme}${SUFFIX}/*`)
}

/** Asks the application for an address of its schemes; absent when none of them is meant. */
export function askProtocol(
  browserAddress: string,
  init: RequestInit,
): Promise<Response> | undefined {
  const address = fromBrowserAddress(browserAddress)
  const handler = handlers.get(address.slice(0, address.indexOf(':')))
  if (!handler || address === browserAddress) return undefined
  return Promise.resolve()
    .then(() => handler(new Request(address, init)))
    .catch((error) => {
      process.stderr.write(`${address}: ${error}\n`)
      return new Response(null, { status: 500 })
    })
}

export const protocol = {
  registerSchemesAsPrivileged(customSchemes) {
    for (const { scheme } of customSchemes) schemes.add(scheme.toLowerCase())
  },
  handle(scheme, handler) {
    if (handlers.has(scheme)) throw new Error(`Failed to register protocol: ${scheme}`)
    schemes.add(scheme)
    handlers.set(scheme, handler as (request: Request) => Response | Promise<Response>)
  },
  unhandle(scheme) {
    if (!handlers.delete(scheme)) throw new Error(`Failed to unhandle protocol: ${scheme}`)
  },
  isProtocolHandled: (scheme) => handlers.has(scheme),
} satisfies Pick<
  Electron.Protocol,
  'registerSchemesAsPrivileged' | 'handle' | 'unhandle' | 'isProtocolHandled'
>
