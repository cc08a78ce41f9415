import type { AuthSignature } from '../engines/sign'
import { encodeFields } from './bodies'
import type { PreparedRequest } from './prepared-request'
import type { HttpClientLayer, TransportRequest } from './types'

/** Signs the request where it is due and gives it the form in which it travels. */
export async function signRequest(
  request: PreparedRequest,
  signal: AbortSignal,
  layer: HttpClientLayer,
): Promise<TransportRequest> {
  const { method, address, body, config, isSigned } = request
  const headers = new Headers(request.headers)
  let { query } = request
  if (isSigned) {
    const signature = await sign(request, layer)
    for (const [name, value] of Object.entries(signature)) headers.set(name, String(value))
    if (config.injectAuthToQuery) query = { ...query, ...signature }
  }
  const url = new URL(address)
  for (const [name, text] of encodeFields(query)) url.searchParams.append(name, text)
  return {
    method,
    url: url.href,
    headers,
    body,
    credentials:
      url.origin === new URL(layer.config.PASSPORT_HOST).origin ? 'include' : 'same-origin',
    // Browsers keep what they cache under its address, in the clear.
    cache: url.searchParams.has('token') ? 'no-store' : 'default',
    signal,
    config,
  }
}

async function sign(
  { method, query, data, config: { url = '' } }: PreparedRequest,
  { generateAuth, config }: HttpClientLayer,
): Promise<AuthSignature> {
  const texts =
    method === 'GET'
      ? { queryJson: JSON.stringify(query), bodyJson: '{}' }
      : { queryJson: '{}', bodyJson: JSON.stringify(data) }
  const isMade = generateAuth && (method === 'GET' || method === 'POST')
  if (!isMade) return { aid: '', time: 0, auth: '' }
  const { aid, time, auth } = await generateAuth({ path: url.slice(1), ...texts, env: config.ENV })
  return { aid, time, auth }
}
