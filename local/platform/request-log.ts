import { appendFileSync, mkdirSync, rmSync, statSync } from 'node:fs'
import { dirname } from 'node:path'
import type { FastifyInstance } from 'fastify'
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
 * finds its line. Of queries and bodies it holds the names only: values may be secrets.
 */
export function logRequests(host: FastifyInstance, name: HostName, file: string): void {
  host.addHook('onSend', async (request, reply) => {
    const line = {
      time: new Date().toISOString(),
      host: name,
      method: request.method,
      path: request.url.split('?')[0],
      query: fieldNames(request.query),
      body: fieldNames(request.body),
      status: reply.statusCode,
      ms: Math.round(reply.elapsedTime * 10) / 10,
    }
    appendFileSync(file, `${JSON.stringify(line)}\n`)
  })
}

/** A body sent under the wrong content type can turn up as a name, so only plain names pass. */
function fieldNames(fields: unknown): string[] {
  if (typeof fields !== 'object' || fields === null || Buffer.isBuffer(fields)) return []
  return Object.keys(fields).map((name) => (/^[\w.[\]-]{1,40}$/.test(name) ? name : '?'))
}
