import * as v from 'valibot'
import { BAD_REQUEST, Refusal } from './envelope'

type Fields = Record<string, unknown>

/**
 * Fields as clients write them in queries and forms: `a[]=1&a[]=2`, `a[0]=1` and `a=1&a=2` give a
 * list, `a[b]=1` a record.
 */
export function readFields(entries: Iterable<[name: string, value: unknown]>): Fields {
  const fields = emptyFields()
  for (const [name, value] of entries) {
    const path = name.replace(/\]$/, '').split(/\]?\[/)
    const last = path.pop() as string
    let place = fields
    for (const key of path) {
      if (!isFields(place[key])) place[key] = emptyFields()
      place = place[key] as Fields
    }
    const key = last || String(Object.keys(place).length)
    const earlier = place[key]
    if (earlier === undefined) place[key] = value
    else if (Array.isArray(earlier)) earlier.push(value)
    else place[key] = [earlier, value]
  }
  return withLists(fields) as Fields
}

/** Without a prototype, a field of any name is just a field. */
const emptyFields = (): Fields => Object.create(null)

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === null

function withLists(value: unknown): unknown {
  if (!isFields(value)) return value
  for (const key of Object.keys(value)) value[key] = withLists(value[key])
  const keys = Object.keys(value)
  const isList = keys.length > 0 && keys.every((key, position) => key === String(position))
  return isList ? Object.values(value) : value
}

/** The fields that a route needs, or an answer that names the first one that is wrong. */
export function checkFields<Schema extends v.GenericSchema>(
  schema: Schema,
  fields: unknown,
): v.InferOutput<Schema> {
  const result = v.safeParse(schema, fields ?? {})
  if (result.success) return result.output
  throw new Refusal(BAD_REQUEST, `参数错误：${v.getDotPath(result.issues[0]) ?? '无内容'}`)
}
