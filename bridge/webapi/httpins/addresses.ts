import { isPlainObject } from 'es-toolkit/predicate'
import type { HttpRequestConfig } from './request-config'

/** The address with its query. Lists give one pair for each of their items. */
export function buildURL(
  url: string,
  params?: HttpRequestConfig['params'],
  paramsSerializer?: HttpRequestConfig['paramsSerializer'],
): string {
  if (!params) return url
  const query = paramsSerializer?.(params) ?? serialize(params)
  if (!query) return url
  const [address = ''] = url.split('#')
  return `${address}${address.includes('?') ? '&' : '?'}${query}`
}

function serialize(params: NonNullable<HttpRequestConfig['params']>): string {
  if (params instanceof URLSearchParams) return params.toString()
  return Object.entries(params)
    .filter(([, value]) => value !== null && value !== undefined)
    .flatMap(([key, value]) =>
      Array.isArray(value) ? value.map((item) => [`${key}[]`, item]) : [[key, value]],
    )
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(toText(value))}`)
    .join('&')
}

function toText(value: unknown): string {
  if (value instanceof Date) return value.toISOString()
  return isPlainObject(value) ? JSON.stringify(value) : String(value)
}

/** An absolute address stands alone. */
export function joinURL(baseURL = '', url = ''): string {
  if (!baseURL || /^([a-z][a-z\d+.-]*:)?\/\//i.test(url)) return url
  return url ? `${baseURL.replace(/\/+$/, '')}/${url.replace(/^\/+/, '')}` : baseURL
}

export const parseProtocol = (url: string): string =>
  /^([-+\w]{1,25}):(?:\/\/)?/.exec(url)?.[1] ?? ''

export function isURLSameOrigin(url: string): boolean {
  const { protocol, host } = new URL(url, location.href)
  return protocol === location.protocol && host === location.host
}
