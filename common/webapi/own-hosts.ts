import type { Configuration } from '../config/merge'
import type { defaults } from '../config/table'

type Hosts = readonly (keyof typeof defaults)[]

/** Where the platform has pages for people. */
const PAGE_HOSTS = [
  'MAIN_URL',
  'MAIN_PC_URL',
  'MOBILE_HOST',
  'H5_ACTIVITES_URL',
  'MSG_H5_URL',
  'VIDEO_URL',
  'VEBO_URL',
] as const satisfies Hosts

const OWN_HOSTS = [
  ...PAGE_HOSTS,
  'PASSPORT_HOST',
  'PASSPORT_URL',
  'WEBCONF_URL',
  'PAY_URL',
] as const satisfies Hosts

/** Parts of a path that lead to the web API. */
const WEB_API = /^(japi|pcgapi|gapi|wgapi|api|audiosocial|virovo|cpsecurity)$/i

export const ownOrigins = (config: Configuration): string[] => [
  ...new Set(OWN_HOSTS.map((key) => new URL(config[key]).origin)),
]

/** Whether a call to an address may tell who the user is: it leads to one of the platform's hosts. */
export const isOwnAddress = (address: string, config: Configuration): boolean =>
  leadsTo(OWN_HOSTS, address, config)

/**
 * Whether a page may learn who looks at it, and is free in its frame. The addresses of pages come
 * from other people too: none may make a call in the name of whoever opens it.
 */
export function isPlatformPage(address: string, config: Configuration): boolean {
  if (!leadsTo(PAGE_HOSTS, address, config)) return false
  const { pathname } = new URL(address)
  // Servers read "%6Aapi" and "japi;a" as "japi", and "%256Aapi" where one stands behind another.
  const parts = unescape(pathname).split(/[^\w-]/)
  return !pathname.includes('%25') && !parts.some((part) => WEB_API.test(part))
}

/** Over https, or exactly as the host is configured. */
function leadsTo(hosts: Hosts, address: string, config: Configuration): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, hostname, origin } = new URL(address)
  return hosts.some((key) => {
    const own = new URL(config[key])
    return origin === own.origin || (protocol === 'https:' && hostname === own.hostname)
  })
}
