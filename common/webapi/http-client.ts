import { reactToReply, toEnvelope } from './envelope'
import {
  createDebounceMiddleware,
  createDistinctMiddleware,
  type Middleware,
  type MiddlewareContext,
  timeoutMiddleware,
} from './middlewares'
import { prepareRequest } from './prepared-request'
import { getRequestHashId } from './request-hash-id'
import { signRequest } from './signed-request'
import { sendByFetch } from './transport'
import type {
  ApiEnvelope,
  HttpClient,
  HttpClientContext,
  HttpClientDefaults,
  HttpClientEnvironment,
  HttpRequestConfig,
} from './types'

/**
 * A client of the platform's web API, with its reader of configuration files. It looks its
 * environment up at each request, so that modules can make clients before the bridge is there.
 */
export function createHttpClient(...settings: Parameters<typeof createHttpInstance>) {
  const http = createHttpInstance(...settings)
  return { http, jsonp: http.jsonp }
}

export function createHttpInstance(
  getEnvironment: () => HttpClientEnvironment,
  defaults: HttpClientDefaults = {},
  context: HttpClientContext = {},
): HttpClient {
  const middlewares: Middleware<ApiEnvelope>[] = [
    createDebounceMiddleware(),
    createDistinctMiddleware(),
    timeoutMiddleware,
  ]

  async function request(given: HttpRequestConfig): Promise<ApiEnvelope> {
    const config = { ...defaults, ...given }
    const { adapter, options = {} } = config
    const layer = { ...context, ...getEnvironment() }
    const prepared = await prepareRequest(config, layer)
    const abort = new AbortController()
    // Whoever shares a request shares what its reply sets off: one toast, one call for a sign-in.
    const send = async () => {
      const signed = await signRequest(prepared, abort.signal, layer)
      const reply = toEnvelope(await (adapter ?? sendByFetch)(signed))
      reactToReply(reply, prepared.headers.get('Token') ?? '', options, context)
      return reply
    }
    if (adapter) return send()
    return run(middlewares, {
      options,
      abort,
      getRequestHashId: () => getRequestHashId(prepared),
      next: send,
    })
  }

  const client = request as HttpClient
  client.get = (url, config) => client({ ...config, url, method: 'get' })
  client.post = (url, data, config) => client({ ...config, url, data, method: 'post' })
  client.put = (url, data, config) => client({ ...config, url, data, method: 'put' })
  client.delete = (url, config) => client({ ...config, url, method: 'delete' })
  client.jsonp = (url, config) => {
    const plain = { withPcAuth: false, withToken: false, responseType: 'callback-file' } as const
    return client({ ...plain, ...config, url, method: 'get' })
  }
  client.create = (config, hooks) => createHttpInstance(getEnvironment, config, hooks)
  return client
}

/** Each middleware may take the rest of the way into its own hands. */
function run<Result>(
  [first, ...others]: Middleware<Result>[],
  context: MiddlewareContext<Result>,
): Promise<Result> {
  if (!first) return context.next()
  const next = () => run(others, context)
  return first({ ...context, next }) ?? next()
}
