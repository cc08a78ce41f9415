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

  const { query, data } = collectFields(config, method, tokens.token)
  const encoding = config.options?.useMultipart ? 'form-multipart' : (config.dataType ?? 'form')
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

/** The fields of the request, with the token among them where it was asked for. */
function collectFields(
  { params, data: given, dataType = 'form', useWebApi, tokenInBody }: HttpRequestConfig,
  method: string,
  token: string | undefined,
): Pick<PreparedRequest, 'query' | 'data'> {
  const data = dataType === 'form' ? (shallowRemoveNil(given) as typeof given) : given
  if (!token || !(useWebApi || tokenInBody)) return { query: { ...params }, data }
  if (method === 'GET') return { query: { ...params, token }, data }
  const hasFields = method === 'POST' && (!data || isPlainObject(data))
  return { query: { ...params }, data: hasFields ? { ...(data as object), token } : data }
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
