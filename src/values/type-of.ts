/**
 * Names a value's kind: "array", "date", "regExp", "null" …
 * @offered
 */
export function typeOf(value: unknown): string {
  if (typeof value === 'function') return 'function'
  const tag = Object.prototype.toString.call(value).slice('[object '.length, -1)
  return tag.charAt(0).toLowerCase() + tag.slice(1)
}
