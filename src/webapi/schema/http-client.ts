import { md5 } from 'js-md5'
import type { Observable } from 'rxjs'
import type { ApiEnvelope, HttpRequestConfig } from '#common/webapi/types'
import { http } from '../http'
import { getUrl } from './addresses'
import { KeptValues } from './kept-values'
import { answer, type HttpResponse, type Schema, toResponse } from './schema-response'

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
type Body = Record<string, unknown>
type Data = Record<string, unknown>

interface CallOptions {
  /** Calls the main site in place of the PC API. */
  baseUrl?: boolean
  headers?: Record<string, string>
  timeout?: number
  /** Leaves "X-Requested-With" out. */
  noXReq?: boolean
  noCache?: boolean
  /** Milliseconds for which the reply answers equal calls. */
  cacheTimeout?: number
  /** Lets failures through, in place of an empty record. */
  throwError?: boolean
  useMultipart?: boolean
}

interface Middleware {
  method: Method
  urlPattern: RegExp
  middleware: (body: Body) => Body
}

const TIMEOUT = 20_000
const KEY_LENGTH = 10

const cache = new KeptValues<Promise<ApiEnvelope>>()
const schemaCache = new KeptValues<HttpResponse>()
const middlewares: Middleware[] = []

/** The web API for callers that want their replies typed, as streams of one value. */
export const httpClient = {
  get<Value>(schema: Schema<Value>, url: string, query?: Data, options: CallOptions = {}) {
    const { baseUrl, noCache, cacheTimeout, throwError: throws } = options
    const search = new URLSearchParams(query as Record<string, string>).toString()
    const address = getUrl(url, baseUrl) + (search && `?${search}`)
    const config = { timeout: TIMEOUT, ...toConfig(options) }
    const key = md5(String(schema)).slice(0, KEY_LENGTH) + address
    return answer(schema, throws, async () => {
      const kept = noCache ? undefined : schemaCache.get(key)
      if (kept) return kept as HttpResponse<Value>
      if (noCache) cache.delete(address)
      // What answers others as well must not depend on who asks.
      const reply = noCache
        ? http.get(address, config)
        : (cache.get(address) ?? keepReply(http.create().get(address, config), address))
      const response = toResponse(applyMiddlewares('GET', address, bodyOf(await reply)), schema)
      if (!noCache) schemaCache.set(key, response, cacheTimeout)
      return response
    })

    function keepReply(reply: Promise<ApiEnvelope>, address: string) {
      reply.catch(() => cache.delete(address))
      return cache.set(address, reply, cacheTimeout)
    }
  },

  post<Value>(schema: Schema<Value>, url: string, data?: Data, options: CallOptions = {}) {
    const dataType = dataTypeOf(data, options)
    const config = { ...toConfig(options), ...(dataType && { dataType }) }
    return change(schema, 'POST', url, options, (address) => http.post(address, data, config))
  },

  put: <Value>(schema: Schema<Value>, url: string, data?: Data, options: CallOptions = {}) =>
    change(schema, 'PUT', url, options, (address) => http.put(address, data, toConfig(options))),

  delete: <Value>(schema: Schema<Value>, url: string, data?: Data, options: CallOptions = {}) =>
    change(schema, 'DELETE', url, options, (address) =>
      http.delete(address, { ...toConfig(options), ...(data && { data }) }),
    ),

  /**
   * Changes the bodies of all replies to such calls, in the order of this.
   * @offered
   */
  applyMiddleWare(
    ...added: [Middleware[]] | [Method, urlPattern: RegExp, Middleware['middleware']]
  ): void {
    if (added.length === 1) {
      middlewares.push(...added[0])
      return
    }
    const [method, urlPattern, middleware] = added
    middlewares.push({ method, urlPattern, middleware })
  },
}

function change<Value>(
  schema: Schema<Value>,
  method: Method,
  url: string,
  { baseUrl, throwError: throws }: CallOptions,
  send: (address: string) => Promise<ApiEnvelope>,
): Observable<HttpResponse<Value>> {
  return answer(schema, throws, async () => {
    const reply = await send(getUrl(url, baseUrl))
    return toResponse(applyMiddlewares(method, url, bodyOf(reply)), schema)
  })
}

const bodyOf = (reply: ApiEnvelope) => reply.originResponse.data as Body

const applyMiddlewares = (method: Method, url: string, body: Body) =>
  middlewares
    .filter((one) => one.method === method && one.urlPattern.test(url))
    .reduce((changed, { middleware }) => middleware(changed), body)

function toConfig({ headers, timeout, noXReq }: CallOptions): HttpRequestConfig {
  return {
    headers: { ...headers, ...(!noXReq && { 'X-Requested-With': 'XMLHttpRequest' }) },
    ...(timeout !== undefined && { timeout }),
  }
}

function dataTypeOf(
  data: Data | undefined,
  { headers, useMultipart }: CallOptions,
): HttpRequestConfig['dataType'] {
  if (!headers) return undefined
  return useMultipart || data?.file ? 'form-multipart' : 'form'
}
