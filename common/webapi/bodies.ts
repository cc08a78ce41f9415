import { isPlainObject } from 'es-toolkit'
import type { HttpRequestConfig, TransportRequest } from './types'

/** Takes the fields without a value out of a form, and everything false, empty or 0 out of lists. */
export function shallowRemoveNil(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(shallowRemoveNil).filter(Boolean)
  if (!isPlainObject(value)) return value
  return Object.fromEntries(
    givenFields(value).map(([name, field]) => [name, shallowRemoveNil(field)]),
  )
}

export function encodeBody(
  data: HttpRequestConfig['data'],
  encoding: NonNullable<HttpRequestConfig['dataType']>,
): TransportRequest['body'] {
  if (!data || typeof data === 'string' || hasOwnType(data)) return data
  if (encoding === 'form-multipart') return toMultipart(data)
  return encoding === 'json' ? JSON.stringify(data) : encodeFields(data)
}

/** Bodies with files, which the transport itself describes: only it knows how they are divided. */
export const hasOwnType = (body: unknown): body is FormData | Blob =>
  body instanceof FormData || body instanceof Blob

/** Writes nested values as `list[]=1`, `list[0][name]=…` and `record[name]=…`. */
export const encodeFields = (fields: object) => new URLSearchParams([...fieldTexts(fields)])

function* fieldTexts(value: object, parent = ''): Generator<[name: string, text: string]> {
  for (const [key, field] of givenFields(value)) {
    const isNested = typeof field === 'object'
    const place = Array.isArray(value) && !isNested ? '' : key
    const name = parent ? `${parent}[${place}]` : key
    if (isNested) yield* fieldTexts(field, name)
    else yield [name, String(field)]
  }
}

/** Lists and records travel as their JSON text. */
function toMultipart(fields: object): FormData {
  const form = new FormData()
  for (const [name, field] of givenFields(fields)) {
    if (field instanceof Blob) form.append(name, field)
    else form.append(name, typeof field === 'object' ? JSON.stringify(field) : String(field))
  }
  return form
}

const givenFields = (fields: object): [name: string, field: NonNullable<unknown>][] =>
  Object.entries(fields).filter(([, field]) => field !== null && field !== undefined)
