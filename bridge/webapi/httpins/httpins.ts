import { isPlainObject } from 'es-toolkit/predicate'
import { adapter } from './adapter'
import { normalizeHeaderName } from './headers'
import { HttpError, HttpRequestCanceledError } from './http-error'
import type { HttpRequestConfig, HttpResponse } from './request-config'

const defaults: HttpRequestConfig = {
  timeout: 0,
  xsrfCookieName: 'XSRF-TOKEN',
  xsrfHeaderName: 'X-XSRF-TOKEN',
  validateStatus: (status) => status >= 200 && status < 300,
  transformRequest(data, headers) {
    if (ArrayBuffer.isView(data)) return data.buffer
    if (data instanceof URLSearchParams) {
      headers['Content-Type'] ??= 'application/x-www-form-urlencoded;charset=utf-8'
      return data.toString()
    }
    if (!isPlainObject(data)) return data
    headers['Content-Type'] ??= 'application/json'
    return JSON.stringify(data)
  },
  transformResponse(data, { responseType }) {
    if (typeof data !== 'string' || !data) return data
    try {
      return JSON.parse(data)
    } catch (error) {
      if (responseType === 'json') throw error
      return data
    }
  },
}

function throwIfCancellationRequested(config: HttpRequestConfig): void {
  if (config.signal?.aborted) throw new HttpRequestCanceledError({ config })
}

async function send(given: HttpRequestConfig): Promise<HttpResponse> {
  const { MAIN_PC_URL: baseURL } = hostChannel.environment.config
  const config = { baseURL, ...defaults, ...given, headers: { ...given.headers } }
  throwIfCancellationRequested(config)
  normalizeHeaderName(config.headers, 'Content-Type')
  const data = config.transformRequest?.(config.data, config.headers) ?? config.data
  let response: HttpResponse | undefined
  try {
    response = await adapter({ ...config, data })
    throwIfCancellationRequested(config)
    const { transformResponse = (data) => data } = config
    return { ...response, data: transformResponse(response.data, config) }
  } catch (error) {
    if (error instanceof HttpError) throw error
    const received = response && { request: response.request, response }
    throw HttpError.from({ error: error as Error, config, ...received })
  }
}

/** The transport of uploads, without the web API's signature and envelope. */
export const httpins = {
  post: (url: string, data?: unknown, config: HttpRequestConfig = {}) =>
    send({ ...config, url, data, method: 'POST' }),
}
