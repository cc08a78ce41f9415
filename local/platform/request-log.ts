import { createHash } from 'node:crypto'
import { appendFileSync, mkdirSync, rmSync, statSync } from 'node:fs'
import { dirname } from 'node:path'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { HostName } from './hosts'

const LARGEST_OLD_LOG = 10 * 1024 * 1024

/** Makes the log's folder and removes the log of earlier runs once it has grown large. */
export function prepareLog(file: string): void {
  mkdirSync(dirname(file), { recursive: true })
  const size = statSync(file, { throwIfNoEntry: false })?.size ?? 0
  if (size > LARGEST_OLD_LOG) rmSync(file)
}

/**
 * One JSON line for every answer, written before the answer leaves, so that whoever has the answer
 * finds its line. Values may be secrets: of queries and bodies it holds the names only, of headers
 * hashes.
 */
export function logRequests(host: FastifyInstance, name: HostName, file: string): void {
  host.addHook('onSend', async (request, reply) => {
    const line = {
      time: new Date().toISOString(),
      host: name,
      method: request.method,
      path: request.url.split('?')[0],
      headers: headerTexts(request),
      query: fieldNames(request.query),
      body: fieldNames(request.body),
      status: reply.statusCode,
      ms: Math.round(reply.elapsedTime * 10) / 10,
    }
    try {
      appendFileSync(file, `${JSON.stringify(line)}\n`)
    } catch {
      // A full disk costs the line, not the answer.
    }
  })
}

/** A body sent under the wrong content type can turn up as a name, so only plain names pass. */
function fieldNames(fields: unknown): string[] {
  if (typeof fields !== 'object' || fields === null || Buffer.isBuffer(fields)) return []
  return Object.keys(fields).map((name) => (/^[\w.[\]-]{1,40}$/.test(name) ? name : '?'))
}

const PLAIN_HEADERS = [
  'aid',
  'cache-control',
  'content-type',
  'sec-fetch-mode',
  'sec-fetch-site',
  'time',
  'user-device',
  'ver',
]
const SECRET_HEADERS = ['auth', 'cookie', 'jwt-token', 'token', 'zv-token']

/** What clients of the web API send beside the fields. */
function headerTexts({ headers }: FastifyRequest): Record<string, string> {
  const texts: Record<string, string> = {}
  for (const name of PLAIN_HEADERS) if (name in headers) texts[name] = String(headers[name])
  for (const name of SECRET_HEADERS) if (name in headers) texts[name] = hashInLog(headers[name])
  // Its query may hold secrets, as any.
  if (headers.referer) texts.referer = headers.referer.split('?')[0] ?? ''
  return texts
}

/** How a secret shows in the log, so that tests can tell which one it was. */
export function hashInLog(secret: unknown): string {
  return secret ? createHash('sha256').update(String(secret)).digest('hex').slice(0, 16) : ''
}
