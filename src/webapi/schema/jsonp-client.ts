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
let calls = 0

const payloads = new KeptValues<Payload>()
const responses = new KeptValues<HttpResponse>()
const waiting = new Map<string, ((payload: Payload) => void)[]>()

/** Reads what scripts bring. Where a document forbids foreign scripts, each call ends as a failure. */
export const jsonpClient = {
  /** The script at this address calls `ZVConfigCallback` with the name. */
  get: <Value>(schema: Schema<Value>, url: string, callbackName: string, options?: CallOptions) =>
    read(schema, callbackName, joinSlashes(url), options),

  /** The script calls the function that its address names. */
  getJSONP<Value>(schema: Schema<Value>, url: string, options?: CallOptions) {
    const address = joinSlashes(url)
    const name = `zvJsonp${++calls}`
    const receive = (payload: Payload) =>
      jsonpClient.jsonpCallback({ ...payload, callback: address })
    Object.assign(globalThis, { [name]: receive })
    const query = new URLSearchParams({ callback: name, _: String(Date.now()) })
    const script = `${address}${address.includes('?') ? '&' : '?'}${query}`
    return read(schema, address, script, options)
  },

  jsonpCallback(payload: Payload): void {
    if (!payload.callback) return
    const receivers = waiting.get(payload.callback)
    if (!receivers) {
      throw new Error(
        'callback not exists! please check the data of callback and registered name are the same!',
      )
    }
    for (const receive of receivers.splice(0)) receive(payload)
  },
}

globalThis.ZVConfigCallback ??= jsonpClient.jsonpCallback

function read<Value>(
  schema: Schema<Value>,
  name: string,
  script: string,
  { noCache, cacheTimeout }: CallOptions = {},
) {
  const key = md5(String(schema)).slice(0, KEY_LENGTH) + name
  return answer(schema, false, async () => {
    const kept = noCache ? undefined : payloads.get(name)
    const payload = kept ?? payloads.set(name, await load(script, name), cacheTimeout)
    const response = (kept && responses.get(key)) || toResponse(payload.data, schema)
    return responses.set(key, response, cacheTimeout) as HttpResponse<Value>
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
