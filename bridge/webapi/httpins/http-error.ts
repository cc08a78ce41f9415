import type { HttpRequestConfig, HttpResponse } from './request-config'

type Code =
  | 'ECONNABORTED'
  | 'ETIMEDOUT'
  | 'ERR_NETWORK'
  | 'ERR_BAD_REQUEST'
  | 'ERR_BAD_RESPONSE'
  | 'ERR_CANCELED'
  | 'ERR_INVALID_URL'
  | 'ERR_NOT_SUPPORT'

interface HttpErrorFields {
  message?: string
  code?: Code | undefined
  config?: HttpRequestConfig
  request?: XMLHttpRequest
  response?: HttpResponse
}

interface GivenError extends HttpErrorFields {
  error: Error
  customProps?: object
}

/** Why a request failed. Its fields hold the whole request, tokens as well. */
export class HttpError extends Error {
  readonly isHttpError = true
  override name = 'HttpError'
  readonly code: Code | undefined
  readonly config: HttpRequestConfig | undefined
  readonly request: XMLHttpRequest | undefined
  readonly response: HttpResponse | undefined

  constructor({ message, code, config, request, response }: HttpErrorFields) {
    super(message || response?.statusText)
    this.code = code
    this.config = config
    this.request = request
    this.response = response
  }

  /** Another error as one of a request. */
  static from({ error, customProps, ...fields }: GivenError): HttpError {
    const made = new HttpError({ message: error.message, ...fields })
    return Object.assign(made, { ...error, ...fields, cause: error, name: error.name }, customProps)
  }

  toJSON() {
    const { message, name, stack, code, response } = this
    // The headers hold the user's tokens, and the data what he sends.
    const { headers, data, ...config } = this.config ?? {}
    return { message, name, stack, config, code, status: response?.status ?? null }
  }
}

export class HttpRequestCanceledError extends HttpError {
  readonly __CANCEL__ = true
  override name = 'HttpRequestCanceledError'

  constructor({ message = 'http request canceled', ...fields }: HttpErrorFields = {}) {
    super({ message, ...fields, code: 'ERR_CANCELED' })
  }
}
