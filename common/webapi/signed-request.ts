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
  const { method, address, body, config } = request
  const signature = await sign(request, layer)
  const headers = new Headers(request.headers)
  for (const [name, value] of Object.entries(signature ?? {})) headers.set(name, String(value))

  const url = new URL(address)
  const query = config.injectAuthToQuery ? { ...request.query, ...signature } : request.query
  for (const [name, text] of encodeFields(query)) url.searchParams.append(name, text)
  const isPassport = url.origin === new URL(layer.config.PASSPORT_HOST).origin
  return {
    method,
    url: url.href,
    headers,
    body,
    credentials: isPassport ? 'include' : 'same-origin',
    // Browsers write the addresses of what they cache to the disk, in the clear.
    cache: url.searchParams.has('token') ? 'no-store' : 'default',
    signal,
    config,
  }
}

/** Methods other than GET and POST carry the fields as well, but empty. */
async function sign(
  { method, query, data, isOwn, config: { url = '', withPcAuth } }: PreparedRequest,
  { generateAuth, config }: HttpClientLayer,
): Promise<AuthSignature | undefined> {
  if (!generateAuth || !isOwn || withPcAuth === false) return undefined
  const input = { path: toSignedPath(url), env: config.ENV }
  if (method === 'GET') {
    return generateAuth({ ...input, queryJson: JSON.stringify(query), bodyJson: '{}' })
  }
  if (method === 'POST') {
    return generateAuth({ ...input, queryJson: '{}', bodyJson: JSON.stringify(data) })
  }
  return { aid: '', time: 0, auth: '' }
}

/** Without the leading "/", and without the host of a full address. */
const toSignedPath = (url: string) => url.replace(/^(https?:\/\/[^/]+)?\/*/i, '')
