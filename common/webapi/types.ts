import type { Configuration } from '../config/merge'
import type { AuthSignature, SignatureInput } from '../engines/sign'

type Method = 'get' | 'post' | 'put' | 'delete'

export interface HttpRequestConfig {
  /** A path on the base host, or a full address. */
  url?: string
  method?: Method | Uppercase<Method>
  params?: object
  data?: object | string
  /** One of the configured hosts; that of the PC API without it. */
  baseURL?: string
  headers?: Record<string, string>
  dataType?: 'form' | 'json' | 'form-multipart'
  /** How the reply is read. A "blob" is found as `data` of `originResponse`. */
  responseType?: 'json' | 'blob' | 'callback-file'
  withToken?: boolean
  /** Counts instead of the stored tokens where it has a JWT. */
  inlineToken?: { token: string; jwtToken: string }
  /** The token also travels as field `token` of the body or query. */
  tokenInBody?: boolean
  /** Calls the main site, with the token as `tokenInBody` sends it. */
  useWebApi?: boolean
  withPcAuth?: boolean
  /** The signature also travels in the query. */
  injectAuthToQuery?: boolean
  /** Milliseconds that the transport may take. */
  timeout?: number
  /** Sends this request instead of `fetch`, past all middlewares. */
  adapter?: Transport
  options?: RequestOptions
}

/** Only a request itself can choose another host. */
export type HttpClientDefaults = Omit<HttpRequestConfig, 'baseURL'>

export interface RequestOptions {
  /** Milliseconds until the request is given up. */
  timeout?: number
  /** Joins an equal request that is still on its way. */
  distinct?: boolean
  /** Milliseconds to wait first; an equal request meanwhile takes the place of this one. */
  debounce?: number
  useMultipart?: boolean
  showToast?: boolean
  showErrorToastOnly?: boolean
  showSuccessToastOnly?: boolean
  errorToast?: string
  successToast?: string
  /** Callers may set it; nothing reads it. */
  csrf?: boolean
}

/** What every answered call completes with, business errors included. */
export interface ApiEnvelope<Data = unknown> {
  /** 0 is success: `reply?.error === 0` asks whether there was an answer as well. */
  error: number
  message: string
  msg: string
  originResponse: TransportResponse
  data: Data | null
  /** Further fields of the reply, as they came. */
  [field: string]: unknown
}

/** What a client takes from its layer. A missing hook means "nothing". */
export interface HttpClientContext {
  getToken?(): Promise<string>
  getJwtToken?(): Promise<string>
  getDeviceID?(): Promise<string>
  generateAuth?(input: SignatureInput): Promise<AuthSignature>
  /** The platform answered that it needs a sign-in, to a call with this token or none. */
  onNeedLogin?(token: string): void
  showToast?(kind: 'error' | 'success', text: string): void
}

export interface HttpClientEnvironment {
  config: Configuration
  version: string
}

/** All that a client knows of the layer it works in. */
export interface HttpClientLayer extends HttpClientContext, HttpClientEnvironment {}

export interface HttpClient {
  <Data = unknown>(request: HttpRequestConfig): Promise<ApiEnvelope<Data>>
  get<Data = unknown>(url: string, config?: HttpRequestConfig): Promise<ApiEnvelope<Data>>
  post<Data = unknown>(
    url: string,
    data?: HttpRequestConfig['data'],
    config?: HttpRequestConfig,
  ): Promise<ApiEnvelope<Data>>
  put<Data = unknown>(
    url: string,
    data?: HttpRequestConfig['data'],
    config?: HttpRequestConfig,
  ): Promise<ApiEnvelope<Data>>
  delete<Data = unknown>(url: string, config?: HttpRequestConfig): Promise<ApiEnvelope<Data>>
  /** Reads a configuration file, which may be wrapped in a call of "ZVConfigCallback". */
  jsonp<Data = unknown>(url: string, config?: HttpRequestConfig): Promise<ApiEnvelope<Data>>
  /** A client with its own defaults and hooks: without hooks it sends neither tokens nor signature. */
  create(defaults?: HttpClientDefaults, context?: HttpClientContext): HttpClient
}

export interface TransportRequest {
  method: string
  /** The whole address, query included. */
  url: string
  headers: Headers
  body: string | URLSearchParams | FormData | Blob | undefined
  credentials: 'include' | 'same-origin'
  cache: 'default' | 'no-store'
  signal: AbortSignal
  /** As its caller gave it. */
  config: HttpRequestConfig
}

export interface TransportResponse {
  status: number
  /** Their names are in lower case. */
  headers: Record<string, string>
  /** The texts that set them. Pages see none. */
  cookies?: string[]
  /** The whole reply body: parsed JSON unless the request asked for something else. */
  data: unknown
  config: HttpRequestConfig
}

export type Transport = (request: TransportRequest) => Promise<TransportResponse>
