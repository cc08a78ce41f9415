import type {} from '#bridge/globals'

/** Makes an address whole: paths lie on the PC API's host, or on the main site. */
export function getUrl(url: string, isOnMainSite = false, pageAddress = location.href): string {
  if (url.includes('127.0.0.1')) return url
  const address = joinSlashes(url)
  if (address.includes('http')) {
    const [, scheme] = /^(https?):/.exec(pageAddress) ?? []
    return scheme ? address.replace(/http[^:]*(?=:)/, scheme) : address
  }
  if (address.startsWith('//')) return address
  const host = hostChannel.environment.config[isOnMainSite ? 'MAIN_URL' : 'MAIN_PC_URL']
  const path = address.replace(/^\//, '')
  return host ? `${host}/${path}` : path
}

export const joinSlashes = (url: string) => url.replace(/(?<!:)\/{2,}/g, '/')
