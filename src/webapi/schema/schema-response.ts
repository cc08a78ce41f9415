import { isPlainObject } from 'es-toolkit'
import { catchError, defer, type Observable, of, throwError } from 'rxjs'

/** What a reply's data are made into: a type with `fromJSON`, or one of the basic types. */
export type Schema<Value> =
  | { name: string; nullable?: boolean; fromJSON(value: unknown): Value }
  | StringConstructor
  | NumberConstructor
  | JSON

type Body = Record<string, unknown>

export class SchemaError extends Error {
  override name = 'SchemaError'

  constructor(message: string, fields: object = {}) {
    super(message)
    Object.assign(this, fields)
  }
}

/** A reply whose `data` have the schema's type; all its further fields stay as they came. */
export interface HttpResponse<Value = unknown> extends Body {
  /** 0 is success. */
  error?: number
  msg?: string
  data?: Value | Value[]
}

export function toResponse<Value>(
  body: Body | null | undefined,
  schema: Schema<Value>,
): HttpResponse<Value> {
  if (String(schema) === '[object JSON]') return { ...body }
  const isNullable = 'nullable' in schema && schema.nullable
  if (isNullable && (body?.data === undefined || body.data === null)) {
    return { data: body as Value }
  }
  if (body?.error) return { ...body }
  const { error: _, msg, data, ...others } = body ?? {}
  const response = { error: 0, msg: String(msg ?? '') }
  const name = 'name' in schema ? schema.name : ''
  if (name === 'Empty') return response
  const read = (item: unknown) =>
    'fromJSON' in schema ? schema.fromJSON(item) : toBasic(name, item)
  const value = data ?? body
  return {
    ...others,
    ...response,
    data: (Array.isArray(value) ? value.map(read) : read(value)) as Value | Value[],
  }
}

function toBasic(name: string, value: unknown): string | number {
  if (isPlainObject(value)) return JSON.stringify(value)
  if (name === 'String') return String(value)
  const number = Number(value)
  if (Number.isNaN(number)) throw new SchemaError(`response ${value} is not Number`)
  return number
}

/** A failure becomes an empty record, unless the caller wants to hear of it. */
export function answer<Value>(
  schema: Schema<Value> | undefined,
  throws: boolean | undefined,
  ask: () => Promise<HttpResponse<Value>>,
): Observable<HttpResponse<Value>> {
  if (!schema) return throwError(() => new SchemaError('schema is required'))
  return defer(ask).pipe(
    catchError((error) => {
      console.log('A typed reply', error)
      return throws ? throwError(() => error) : of({})
    }),
  )
}
