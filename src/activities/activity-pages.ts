import type { Configuration } from '#common/config/merge'
import { isPlatformPage } from '#common/webapi/own-hosts'

type Fields = Record<string, string | number | undefined>

/** Names and pictures come from people: none may become another field. */
export const toQuery = (fields: Fields): string =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
    .join('&')

/** A page about activities on the platform's site. */
export function activityPage(
  { MAIN_URL, ENV }: Configuration,
  name: string,
  fields: Fields,
): string {
  const folder = ENV === 'master' ? '/topic/h5' : '/topic/template/h5'
  return `${MAIN_URL}${folder}/${name}?${toQuery(fields)}`
}

/**
 * Where accounts of a game are exchanged; nothing for an address that can't be read. Only the
 * platform's own pages learn who looks at them.
 */
export function exchangePage(
  config: Configuration,
  address: string,
  cid2: string | number,
  user: Fields,
): string | undefined {
  const page = URL.parse(address.includes('http') ? address : `https://${address}`)
  if (!page) return undefined
  const fields = isPlatformPage(page.href, config) ? { cid2, ...user } : { cid2 }
  for (const [name, value] of Object.entries(fields)) page.searchParams.set(name, String(value))
  return page.href
}
