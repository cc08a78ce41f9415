import { rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { createInterface } from 'node:readline'
import { runInThisContext } from 'node:vm'

interface Order {
  id: number
  /** The text of a function that takes the context and the argument. */
  source: string
  argument: unknown
}

/**
 * Lets a test run functions inside the host process, over a socket that only this user can open.
 * Each line is one order, each answer one line.
 */
export function openControl(path: string, context: object): void {
  rmSync(path, { force: true })
  const server = createServer((connection) => {
    connection.on('error', () => {})
    createInterface({ input: connection }).on('line', async (line) => {
      const { id, source, argument } = JSON.parse(line) as Order
      const answer = await Promise.resolve()
        .then(() => runInThisContext(`(${source})`)(context, argument))
        .then((value) => ({ id, value }))
        .catch((error) => ({ id, error: error instanceof Error ? error.message : `${error}` }))
      connection.write(`${JSON.stringify(answer)}\n`)
    })
  })
  const umask = process.umask(0o077)
  server.listen(path, () => process.umask(umask))
  server.unref()
  process.on('exit', () => rmSync(path, { force: true }))
}
