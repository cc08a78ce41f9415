import type { FastifyInstance, FastifyRequest } from 'fastify'
import { sign } from '../engines/signature'
import { Refusal } from './envelope'
import { readFields } from './fields'

const WRONG_SIGNATURE = 401

/** Refuses a request whose signature doesn't fit what arrived. Unsigned requests pass. */
export function checkSignatures(host: FastifyInstance): void {
  host.addHook('preHandler', async (request) => {
    // Other methods carry empty signature fields.
    if (request.method !== 'GET' && request.method !== 'POST') return
    const signature = readSignature(request)
    if (!signature) return
    const path = request.url.slice(1).split('?')[0] ?? ''
    const fits = signedFields(request).some(
      (fields) => sign(path, fields, signature) === signature.auth,
    )
    if (!fits) {
      const names = Object.keys(signedFields(request)[0] ?? {}).join('、')
      throw new Refusal(WRONG_SIGNATURE, `请求签名与内容不符：${path}（${names}）`)
    }
  })
}

/** The signature travels in the headers, sometimes in the query as well. */
function readSignature({ headers, query }: FastifyRequest) {
  const { aid, time, auth } = { ...(query as object), ...headers } as Record<string, unknown>
  if (aid === undefined || time === undefined || auth === undefined) return undefined
  return { aid: String(aid), time: Number(time), auth: String(auth) }
}

function signedFields({ method, url, headers, body }: FastifyRequest): object[] {
  // Read anew, because requests without a route come with their query in another form.
  if (method === 'GET') return [readFields(new URLSearchParams(url.split('?')[1]))]
  const fields = typeof body === 'object' && body !== null && !Buffer.isBuffer(body) ? body : {}
  // A form that the caller had ready before signing gives the signer no fields to read.
  return headers['content-type']?.startsWith('multipart/') ? [fields, {}] : [fields]
}
