import { isPlainObject } from 'es-toolkit'
import type { HttpRequestConfig, TransportRequest } from './types'

/** Takes the fields without a value out of a form, and everything false, empty or 0 out of lists. */
export function shallowRemoveNil(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(shallowRemoveNil).filter(Boolean)
  if (!isPlainObject(value)) return value
  const fields = Object.entries(value).filter(([, field]) => field !== null && field !== undefined)
  return Object.fromEntries(fields.map(([name, field]) => [name, shallowRemoveNil(field)]))
}

/** Nested values as `list[]=1`, `list[0][name]=…` and `record[name]=…`; fields without a value don't
 * go. */
export function encodeFields(fields: object): URLSearchParams {
  return new URLSearchParams([...fieldTexts(fields)])
}

function* fieldTexts(value: object, parent = ''): Generator<[name: string, text: string]> {
  for (const [key, field] of Object.entries(value)) {
    if (field === null || field === undefined) continue
    const isNested = typeof field === 'object' && !(field instanceof Date)
    const place = Array.isArray(value) && !isNested ? '' : key
    const name = parent ? `${parent}[${place}]` : key
    if (isNested) yield* fieldTexts(field, name)
    else yield [name, field instanceof Date ? field.toISOString() : String(field)]
  }
}

/** One part for each field; lists and records travel as their JSON text. */
function toMultipart(fields: object): FormData {
  const form = new FormData()
  for (const [name, field] of Object.entries(fields)) {
    if (field === null || field === undefined) continue
    if (field instanceof Blob) form.append(name, field)
    else form.append(name, typeof field === 'object' ? JSON.stringify(field) : String(field))
  }
  return form
}

export function encodeBody(
  data: HttpRequestConfig['data'],
  encoding: NonNullable<HttpRequestConfig['dataType']>,
): TransportRequest['body'] {
  if (!data || typeof data === 'string') return data
  if (data instanceof FormData || data instanceof Blob) return data
  if (encoding === 'form-multipart') return toMultipart(data)
  return encoding === 'json' ? JSON.stringify(data) : encodeFields(data)
}
