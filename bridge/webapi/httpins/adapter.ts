import { buildURL, isURLSameOrigin, joinURL, parseProtocol } from './addresses'
import { parseHeaders } from './headers'
import { HttpError, HttpRequestCanceledError } from './http-error'
import type { HttpRequestConfig, HttpResponse } from './request-config'

const PROTOCOLS = ['', 'http', 'https', 'file']

/** Sends one request. `fetch` could not tell how much of an upload has left. */
export function adapter(config: HttpRequestConfig): Promise<HttpResponse> {
  const address = joinURL(config.baseURL, config.url)
  const { data, timeout = 0, responseType = '', signal } = config
  const request = new XMLHttpRequest()
  return new Promise<HttpResponse>((resolve, reject) => {
    const fail = (message: string, code: HttpError['code']) =>
      reject(new HttpError({ message, code, config, request }))
    const protocol = parseProtocol(address)
    if (!PROTOCOLS.includes(protocol)) {
      fail(`Unsupported protocol ${protocol}:`, 'ERR_BAD_REQUEST')
      return
    }
    const url = buildURL(address, config.params, config.paramsSerializer)
    request.open((config.method ?? 'GET').toUpperCase(), url, true)
    request.timeout = timeout
    request.onload = () => settle(readResponse(request, config), resolve, reject)
    request.onabort = () => fail('Request aborted', 'ECONNABORTED')
    request.onerror = () => fail('Network Error', 'ERR_NETWORK')
    request.ontimeout = () => {
      const limit = timeout ? `timeout of ${timeout}ms exceeded` : 'timeout exceeded'
      fail(config.timeoutErrorMessage || limit, 'ETIMEDOUT')
    }
    for (const [name, value] of Object.entries(headersOf(config, address))) {
      request.setRequestHeader(name, value)
    }
    request.withCredentials = config.withCredentials ?? false
    if (responseType !== 'json') request.responseType = responseType
    // Listening makes a request that browsers ask the server about first.
    if (config.onDownloadProgress) request.onprogress = config.onDownloadProgress
    if (config.onUploadProgress) request.upload.onprogress = config.onUploadProgress
    const cancel = () => {
      reject(new HttpRequestCanceledError({ config, request }))
      request.abort()
    }
    request.onloadend = () => signal?.removeEventListener('abort', cancel)
    if (signal?.aborted) {
      cancel()
      return
    }
    signal?.addEventListener('abort', cancel)
    request.send((data as XMLHttpRequestBodyInit | undefined) ?? null)
  })
}

function headersOf(config: HttpRequestConfig, address: string): Record<string, string> {
  const { data, xsrfCookieName, xsrfHeaderName } = config
  const isBodiless = data === undefined || data === null
  const headers = Object.fromEntries(
    Object.entries(config.headers ?? {}).filter(
      // The browser writes the one of a form, which tells where its parts begin.
      ([name]) =>
        name.toLowerCase() !== 'content-type' || !(isBodiless || data instanceof FormData),
    ),
  )
  if (xsrfCookieName && xsrfHeaderName && (config.withCredentials || isURLSameOrigin(address))) {
    const value = readCookie(xsrfCookieName)
    if (value) headers[xsrfHeaderName] = value
  }
  return headers
}

function readCookie(name: string): string {
  const start = `${name}=`
  const cookie = document.cookie.split('; ').find((text) => text.startsWith(start))
  return decodeURIComponent(cookie?.slice(start.length) ?? '')
}

function readResponse(request: XMLHttpRequest, config: HttpRequestConfig): HttpResponse {
  const isText = ['', 'text', 'json'].includes(config.responseType ?? '')
  return {
    data: isText ? request.responseText : request.response,
    status: request.status,
    statusText: request.statusText,
    headers: parseHeaders(request.getAllResponseHeaders()),
    config,
    request,
  }
}

function settle(
  response: HttpResponse,
  resolve: (response: HttpResponse) => void,
  reject: (error: HttpError) => void,
) {
  const { status, config, request } = response
  if (!status || !config.validateStatus || config.validateStatus(status)) {
    resolve(response)
    return
  }
  const message = `Request failed with status code ${status}`
  const codes = { 4: 'ERR_BAD_REQUEST', 5: 'ERR_BAD_RESPONSE' } as const
  const code = codes[Math.floor(status / 100) as 4 | 5]
  reject(new HttpError({ message, code, config, request, response }))
}
