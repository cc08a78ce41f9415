import type { Configuration } from '../config/merge'

const OWN_HOSTS = [
  'MAIN_URL',
  'MAIN_PC_URL',
  'PASSPORT_HOST',
  'PASSPORT_URL',
  'MOBILE_HOST',
  'H5_ACTIVITES_URL',
  'MSG_H5_URL',
  'WEBCONF_URL',
  'PAY_URL',
  'VIDEO_URL',
  'VEBO_URL',
] as const satisfies (keyof Configuration)[]

/**
 * Whether an address may learn who the user is: it leads to one of the platform's own hosts, over
 * https or exactly as the host is configured.
 */
export function isOwnAddress(address: string, config: Configuration): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, hostname, origin } = new URL(address)
  return OWN_HOSTS.some((key) => {
    const own = new URL(config[key])
    return origin === own.origin || (protocol === 'https:' && hostname === own.hostname)
  })
}
