import { isPlainObject } from 'es-toolkit'
import { encodeBody, shallowRemoveNil } from './bodies'
import { isOwnAddress } from './own-hosts'
import type { HttpClientLayer, HttpRequestConfig, TransportRequest } from './types'

/** Complete but for its signature, which is made when the request leaves. */
export interface PreparedRequest extends Pick<TransportRequest, 'method' | 'headers' | 'body'> {
  /** The address without `query`. */
  address: string
  query: Record<string, unknown>
  /** The body before it was encoded. */
  data: HttpRequestConfig['data']
  isSigned: boolean
  config: HttpRequestConfig
}

const NO_DEVICE = '10000000000000000000000000000001'
const NO_TOKENS = { token: '', jwtToken: '' }
const CONTENT_TYPES = {
  form: 'application/x-www-form-urlencoded; charset=UTF-8',
  json: 'application/json; charset=UTF-8',
}

export async function prepareRequest(
  config: HttpRequestConfig,
  layer: HttpClientLayer,
): Promise<PreparedRequest> {
  const { dataType = 'form', options, useWebApi, tokenInBody } = config
  const method = (config.method ?? 'get').toUpperCase()
  const address = findAddress(config, layer)
  const isOwn = isOwnAddress(address, layer.config)
  const [deviceId, { token, jwtToken }] = await Promise.all([
    layer.getDeviceID?.(),
    isOwn ? findTokens(config, layer) : NO_TOKENS,
  ])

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
  headers.set('ver', layer.version)
  headers.set('User-Device', btoa(`${deviceId || NO_DEVICE}|${layer.version}`))
  if (token) headers.set('Token', token)
  if (jwtToken) headers.set('Jwt-Token', jwtToken)
  // Only the transport knows the boundary between the parts of a form.
  if (encoding === 'form-multipart' || body instanceof FormData) headers.delete('Content-Type')
  else if (method === 'POST' || method === 'PUT') {
    headers.set('Content-Type', CONTENT_TYPES[encoding])
  }

  const isSigned = isOwn && config.withPcAuth !== false && layer.generateAuth !== undefined
  return { method, address, query, data, body, headers, isSigned, config }
}

function findAddress(
  { url = '', baseURL, useWebApi }: HttpRequestConfig,
  { config }: HttpClientLayer,
): string {
  if (/^[a-z][a-z\d+.-]*:\/\//i.test(url)) return url
  const base = useWebApi ? config.MAIN_URL : (baseURL ?? config.MAIN_PC_URL)
  return `${base.replace(/\/+$/, '')}/${url.replace(/^\/+/, '')}`
}

async function findTokens(
  { withToken, inlineToken }: HttpRequestConfig,
  layer: HttpClientLayer,
): Promise<{ token?: string; jwtToken?: string }> {
  if (withToken === false) return NO_TOKENS
  if (inlineToken?.jwtToken) return inlineToken
  const [token, jwtToken] = await Promise.all([layer.getToken?.(), layer.getJwtToken?.()])
  return { token, jwtToken }
}

/** Equal for equal requests. One with files equals only itself: its bytes aren't compared. */
export function getRequestHashId(request: PreparedRequest): string {
  const { method, address, query, body, headers, config } = request
  const content = body instanceof FormData || body instanceof Blob ? idOf(body) : String(body)
  return JSON.stringify([method, address, query, content, [...headers], config.options])
}

const ids = new WeakMap<object, number>()
let lastId = 0

function idOf(body: object): number {
  const id = ids.get(body) ?? ++lastId
  ids.set(body, id)
  return id
}
