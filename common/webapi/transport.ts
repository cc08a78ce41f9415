/*
 * Sends a signed request through `fetch` and turns the reply into the form the client works with.
 * The status is checked before the body is touched, so an error page never reaches a reader.
 * `responseType` then picks the reader, JSON by default, and both text readers go through `parse`.
 */
import type { Transport } from './types'

/** Fails on everything but a status from 200 to 299 with a readable body. */
export const sendByFetch: Transport = async ({ url, config, signal, ...request }) => {
  const { timeout, responseType = 'json' } = config
  // Whichever comes first ends the request: the caller's signal or the transport's own time limit.
  // A `timeout` of 0 counts as none.
  const response = await fetch(url, {
    ...request,
    signal: timeout ? AbortSignal.any([signal, AbortSignal.timeout(timeout)]) : signal,
  })
  const { ok, status, headers } = response
  // Only the path is quoted, because the query may hold a token or the signature.
  if (!ok) throw new Error(`Request failed with status code ${status}: ${new URL(url).pathname}`)
  const data = await readers[responseType](response)
  const cookies = headers.getSetCookie()
  return { status, headers: Object.fromEntries(headers), cookies, data, config }
}

const readers = {
  // An empty body is read as `null` instead of failing in the parser.
  json: async (response: Response) => parse((await response.text()) || 'null'),
  blob: (response: Response) => response.blob(),
  'callback-file': async (response: Response) => parseCallbackFile(await response.text()),
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // The parser's own message quotes the text, and with it what may be a secret.
    throw new Error('The reply is not JSON')
  }
}

function parseCallbackFile(text: string): unknown {
  // `ZVConfigCallback({"a":1});` yields `{"a":1}`. Without the call, `wrapped` stays undefined and
  // the whole text is parsed; an empty call yields an empty record.
  const [, wrapped] = /^ZVConfigCallback\((.*)\);?$/s.exec(text.trim()) ?? []
  const content = parse(wrapped === undefined ? text : wrapped || '{}')
  if (typeof content !== 'object' || content === null) throw new Error('The reply has no record')
  return content
}
