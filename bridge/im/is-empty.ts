import { isPlainObject } from 'es-toolkit/predicate'

/** A class instance without fields is no empty record: only plain ones are looked into. */
export function isEmpty(value: unknown): boolean {
  switch (typeof value) {
    case 'boolean':
      return false
    case 'number':
      return value === 0
    case 'string':
    case 'function':
      return value.length === 0
  }
  if (value === undefined || value === null) return true
  if (Array.isArray(value)) return value.length === 0
  if (value instanceof Error) return value.message === ''
  if (value instanceof Map || value instanceof Set || value instanceof Blob) return value.size === 0
  return isPlainObject(value) && Object.keys(value).length === 0
}
