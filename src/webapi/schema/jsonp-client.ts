import { md5 } from 'js-md5'
import { joinSlashes } from './addresses'
import { KeptValues } from './kept-values'
import { answer, type HttpResponse, type Schema, toResponse } from './schema-response'

declare global {
  /** Scripts of the platform's configuration hand their content to it. */
  var ZVConfigCallback: ((payload: Payload) => void) | undefined
}

type Body = Record<string, unknown>

interface Payload {
  /** Names whom the data are for. */
  callback?: string
  data?: Body
}

interface CallOptions {
  noCache?: boolean
  cacheTimeout?: number
}

const KEY_LENGTH = 7

const payloads = new KeptValues<Payload>()
const responses = new KeptValues<HttpResponse>()
const waiting = new Map<string, ((payload: Payload) => void)[]>()

/**
 * Reads what scripts bring. Where a document forbids foreign scripts, each call ends as a failure.
 *
 * @offered
 */
export const jsonpClient = {
  /** The script at this address calls `ZVConfigCallback` with the name; without one as `getJSONP`. */
  get: <Value>(
    schema: Schema<Value>,
    url: string,
    callbackName?: string | CallOptions,
    options?: CallOptions,
  ) =>
    callbackName && typeof callbackName === 'string'
      ? read(schema, callbackName, joinSlashes(url), options)
      : getJSONP(schema, url, typeof callbackName === 'object' ? callbackName : options),
  getJSONP,
  jsonpCallback,
}

globalThis.ZVConfigCallback ??= jsonpCallback

/** The script calls the function that its address names. */
function getJSONP<Value>(schema: Schema<Value>, url: string, options?: CallOptions) {
  const address = joinSlashes(url)
  const name = `zvJsonp${md5(address)}`
  const receive = (payload: Payload) => jsonpCallback({ ...payload, callback: address })
  Object.assign(globalThis, { [name]: receive })
  const query = new URLSearchParams({ callback: name, _: String(Date.now()) })
  const script = `${address}${address.includes('?') ? '&' : '?'}${query}`
  return read(schema, address, script, options)
}

function jsonpCallback(payload: Payload): void {
  if (!payload.callback) return
  const receivers = waiting.get(payload.callback)
  if (!receivers) {
    throw new Error(
      'callback not exists! please check the data of callback and registered name are the same!',
    )
  }
  for (const receive of receivers.splice(0)) receive(payload)
}

function read<Value>(
  schema: Schema<Value>,
  name: string,
  script: string,
  { noCache, cacheTimeout }: CallOptions = {},
) {
  const key = md5(String(schema)).slice(0, KEY_LENGTH) + name
  return answer(schema, false, async () => {
    const kept = noCache ? undefined : responses.get(key)
    if (kept) return kept as HttpResponse<Value>
    const payload =
      (!noCache && payloads.get(name)) || payloads.set(name, await load(script, name), cacheTimeout)
    const response = toResponse(payload.data, schema)
    responses.set(key, response, cacheTimeout)
    return response
  })
}

async function load(address: string, name: string): Promise<Payload> {
  const script = document.createElement('script')
  try {
    return await new Promise((resolve, reject) => {
      waiting.set(name, [...(waiting.get(name) ?? []), resolve])
      const fail = () => reject(new Error(`${address} brought nothing for "${name}"`))
      // A promise that is resolved already takes no failure.
      script.onload = fail
      script.onerror = fail
      script.async = true
      script.src = address
      document.head.append(script)
    })
  } finally {
    script.remove()
  }
}
