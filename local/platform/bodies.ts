import type { FastifyInstance, FastifyRequest } from 'fastify'
import { readFields } from './fields'

type Bytes = Buffer<ArrayBuffer>

/** Forms and JSON arrive at routes as one record of fields, everything else as bytes. */
const readers: Record<string, (body: Bytes, type: string) => unknown> = {
  'application/x-www-form-urlencoded': (body) => readFields(new URLSearchParams(String(body))),
  'application/json': (body) => (body.length > 0 ? JSON.parse(String(body)) : {}),
  'multipart/form-data': async (body, type) =>
    readFields(await new Response(body, { headers: { 'content-type': type } }).formData()),
  '*': (body) => body,
}

export function readBodies(host: FastifyInstance): void {
  host.removeAllContentTypeParsers()
  for (const [type, read] of Object.entries(readers)) {
    const parse = async ({ headers }: FastifyRequest, body: Bytes) => {
      try {
        return await read(body, headers['content-type'] ?? '')
      } catch {
        // The parser's own message may quote the body, and with it a secret.
        throw Object.assign(new Error(`The body is not ${type}`), { statusCode: 400 })
      }
    }
    host.addContentTypeParser(type, { parseAs: 'buffer' }, parse)
  }
}
