import { MASK } from './secrets'

/**
 * A copy that JSON can hold of whatever the code or a page hands in, with hidden fields masked.
 * Empty ones stay, since a missing value is often what one looks for.
 */
export function toPlainData(
  value: unknown,
  isHidden: (name: string) => boolean,
  holders: readonly object[] = [],
): unknown {
  if (typeof value === 'bigint' || typeof value === 'symbol' || typeof value === 'function') {
    return String(value)
  }
  if (typeof value !== 'object' || value === null) return value
  if (holders.includes(value)) return '[circular]'
  const copy = (inner: unknown) => toPlainData(inner, isHidden, [...holders, value])

  if (value instanceof Error) return errorText(value)
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer)
    return `[${value.byteLength} bytes]`
  if (value instanceof Map) return copy(Object.fromEntries(value))
  if (value instanceof Set) return copy([...value])
  if (Array.isArray(value)) return value.map(copy)
  if ('toJSON' in value && typeof value.toJSON === 'function') return copy(value.toJSON())
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [
      name,
      field && field !== true && isHidden(name) ? MASK : copy(field),
    ]),
  )
}

/** Stack and causes. Further fields stay out: transport errors keep whole requests in them. */
export function errorText(error: Error): string {
  const text = error.stack || String(error)
  const { cause } = error
  if (cause === undefined || cause === error) return text
  return `${text}\ncaused by ${cause instanceof Error ? errorText(cause) : String(cause)}`
}
