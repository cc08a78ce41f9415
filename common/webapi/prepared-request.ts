import { isPlainObject } from 'es-toolkit'
import { encodeBody, hasOwnType, shallowRemoveNil } from './bodies'
import { isOwnAddress } from './own-hosts'
import type { HttpClientLayer, HttpRequestConfig, TransportRequest } from './types'

/** Complete but for its signature, which is made when the request leaves. */
export interface PreparedRequest extends Pick<TransportRequest, 'method' | 'headers' | 'body'> {
  /** The address without `query`. */
  address: string
  query: Record<string, unknown>
  /** The body before it was encoded. */
  data: HttpRequestConfig['data']
  /** Whether the address may learn who calls. */
  isOwn: boolean
  config: HttpRequestConfig
}

interface Tokens {
  token?: string
  jwtToken?: string
}

const NO_TOKENS: Tokens = {}
const NO_DEVICE = '10000000000000000000000000000001'
const CONTENT_TYPES = {
  form: 'application/x-www-form-urlencoded; charset=UTF-8',
  json: 'application/json; charset=UTF-8',
}

export async function prepareRequest(
  config: HttpRequestConfig,
  layer: HttpClientLayer,
): Promise<PreparedRequest> {
  const method = (config.method ?? 'get').toUpperCase()
  const address = findAddress(config, layer)
  const isOwn = isOwnAddress(address, layer.config)
  const [deviceId, tokens] = await Promise.all([
    layer.getDeviceID?.(),
    isOwn ? findTokens(config, layer) : NO_TOKENS,
  ])

  const { dataType = 'form', options, useWebApi, tokenInBody } = config
  const { token } = tokens
  const query: PreparedRequest['query'] = { ...config.params }
  let { data } = config
  if (dataType === 'form') data = shallowRemoveNil(data) as typeof data
  if (token && (useWebApi || tokenInBody)) {
    if (method === 'GET') query.token = token
    if (method === 'POST' && (!data || isPlainObject(data))) data = { ...(data as object), token }
  }

  const encoding = options?.useMultipart ? 'form-multipart' : dataType
  const body = method === 'GET' ? undefined : encodeBody(data, encoding)
  const headers = new Headers(config.headers)
  setClientHeaders(headers, deviceId, tokens, layer)
  if (encoding === 'form-multipart' || hasOwnType(body)) headers.delete('Content-Type')
  else if (method === 'POST' || method === 'PUT' || body) {
    headers.set('Content-Type', CONTENT_TYPES[encoding])
  }

  return { method, address, query, data, body, headers, isOwn, config }
}

function findAddress(
  { url = '', baseURL, useWebApi }: HttpRequestConfig,
  { config }: HttpClientLayer,
): string {
  if (/^https?:/i.test(url)) return url
  const base = useWebApi ? config.MAIN_URL : (baseURL ?? config.MAIN_PC_URL)
  return `${base.replace(/\/+$/, '')}/${url.replace(/^\/+/, '')}`
}

async function findTokens(
  { withToken, inlineToken }: HttpRequestConfig,
  layer: HttpClientLayer,
): Promise<Tokens> {
  if (withToken === false) return NO_TOKENS
  if (inlineToken?.jwtToken) return inlineToken
  const [token, jwtToken] = await Promise.all([layer.getToken?.(), layer.getJwtToken?.()])
  return { token, jwtToken }
}

function setClientHeaders(
  headers: Headers,
  deviceId: string | undefined,
  { token, jwtToken }: Tokens,
  { version }: HttpClientLayer,
): void {
  headers.set('ver', version)
  headers.set('User-Device', btoa(`${deviceId || NO_DEVICE}|${version}`))
  if (token) headers.set('Token', token)
  if (jwtToken) headers.set('Jwt-Token', jwtToken)
}

/** Equal for equal requests. One with files equals only itself: their bytes aren't compared. */
export function getRequestHashId(request: PreparedRequest): string {
  const { method, address, query, body, headers, config } = request
  const content = hasOwnType(body) ? numberOf(body) : String(body)
  return JSON.stringify([method, address, query, content, [...headers], config.options])
}

const numbers = new WeakMap<object, number>()
let lastNumber = 0

function numberOf(body: object): number {
  const number = numbers.get(body) ?? ++lastNumber
  numbers.set(body, number)
  return number
}
