type Params = URLSearchParams | Record<string, unknown>
type Headers = Record<string, string>

export interface HttpRequestConfig {
  baseURL?: string
  url?: string
  method?: string
  params?: Params
  paramsSerializer?: (params: Params) => string
  data?: unknown
  headers?: Headers
  /** In milliseconds; 0 is none. */
  timeout?: number
  timeoutErrorMessage?: string
  responseType?: XMLHttpRequestResponseType
  withCredentials?: boolean
  /** Where the server keeps its sign against forged requests, and where it looks for it. */
  xsrfCookieName?: string
  xsrfHeaderName?: string
  validateStatus?: (status: number) => boolean
  /** May change the headers. */
  transformRequest?: (data: unknown, headers: Headers) => unknown
  transformResponse?: (data: unknown, config: HttpRequestConfig) => unknown
  onDownloadProgress?: (event: ProgressEvent) => void
  onUploadProgress?: (event: ProgressEvent) => void
  signal?: AbortSignal
}

export interface HttpResponse {
  data: unknown
  status: number
  statusText: string
  headers: Record<string, string | string[]>
  config: HttpRequestConfig
  request: XMLHttpRequest
}
