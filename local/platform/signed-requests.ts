import type { FastifyInstance, FastifyRequest } from 'fastify'
import { sign } from '../engines/signature'
import { BAD_REQUEST, Refusal, SIGN_IN_NEEDED } from './envelope'
import { readFields } from './fields'
import { areTokensValid } from './sessions'
import type { State } from './state'

const WRONG_SIGNATURE = 401

declare module 'fastify' {
  interface FastifyContextConfig {
    callers?: 'unsigned' | 'anyone'
  }
}

/** For routes that the client calls without a signature: `host.get(path, unsigned, …)`. */
export const unsigned = { config: { callers: 'unsigned' } } as const
/** For routes that others than the web API client call: pictures, pages, beacons. */
export const anyone = { config: { callers: 'anyone' } } as const

/** Refuses calls without the client's headers and signature, and signatures that don't fit. */
export function checkCalls(host: FastifyInstance): void {
  host.addHook('preHandler', async (request) => {
    const signature = readSignature(request)
    if (signature) checkSignature(request, signature)
    if (isForAnyone(request)) return
    checkDevice(request)
    const isUnsigned = request.routeOptions.config.callers === 'unsigned'
    if (!signature && !isUnsigned) {
      throw new Refusal(WRONG_SIGNATURE, `请求未签名：${pathOf(request)}`)
    }
  })
}

/** A call may come without tokens, but not with some that no longer count. */
export function checkTokens(host: FastifyInstance, state: State): void {
  host.addHook('preHandler', async (request) => {
    const { token = '', 'jwt-token': jwtToken = '' } = request.headers
    if (isForAnyone(request) || (!token && !jwtToken)) return
    if (areTokensValid(state, String(token), String(jwtToken))) return
    throw new Refusal(SIGN_IN_NEEDED, '登录已过期，请重新登录')
  })
}

/** Paths that nothing answers lead to 404, whoever calls. */
const isForAnyone = ({ url, is404, routeOptions }: FastifyRequest) =>
  is404 || url.startsWith('/local/') || routeOptions.config.callers === 'anyone'

function checkDevice({ headers }: FastifyRequest): void {
  const { ver, 'user-device': device } = headers
  const [id, version] = Buffer.from(String(device), 'base64').toString().split('|')
  if (!ver) throw new Refusal(BAD_REQUEST, '缺少请求头：ver')
  if (!id || version !== ver) throw new Refusal(BAD_REQUEST, '请求头错误：User-Device')
}

type Signature = ReturnType<typeof readSignature> & object

/** The signature travels in the headers, sometimes in the query as well. */
function readSignature({ headers, query }: FastifyRequest) {
  const { aid, time, auth } = { ...(query as object), ...headers } as Record<string, unknown>
  if (aid === undefined || time === undefined || auth === undefined) return undefined
  return { aid: String(aid), time: Number(time), auth: String(auth) }
}

function checkSignature(request: FastifyRequest, signature: Signature): void {
  const path = pathOf(request)
  const isSigned = request.method === 'GET' || request.method === 'POST'
  const fits = isSigned
    ? signedFields(request).some((fields) => sign(path, fields, signature) === signature.auth)
    : !signature.aid && !signature.time && !signature.auth
  if (fits) return
  const names = Object.keys(signedFields(request)[0] ?? {}).join('、')
  throw new Refusal(WRONG_SIGNATURE, `请求签名与内容不符：${path}（${names}）`)
}

/** Without the leading "/", as it is signed. */
const pathOf = ({ url }: FastifyRequest) => url.slice(1).split('?')[0] ?? ''

function signedFields({ method, url, headers, body }: FastifyRequest): object[] {
  // Read anew, because requests without a route come with their query in another form.
  if (method === 'GET') return [readFields(new URLSearchParams(url.split('?')[1]))]
  const fields = typeof body === 'object' && body !== null && !Buffer.isBuffer(body) ? body : {}
  // A form that the caller had ready before signing gives the signer no fields to read.
  return headers['content-type']?.startsWith('multipart/') ? [fields, {}] : [fields]
}
