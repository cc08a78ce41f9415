export interface LengthLimit {
  maxlength?: number
  /** Lengths are counted by `customCalcFn` and not in characters. */
  customCalcStrLength?: boolean
  customCalcFn?: (text: string) => number
  /** How many characters of the text fit the limit. */
  customCalcRealLengthFn?: (text: string, limit: number) => number
}

export function lengthOf(text: string, limit: LengthLimit): number {
  const { customCalcStrLength, customCalcFn } = limit
  return customCalcStrLength && customCalcFn ? customCalcFn(text) : text.length
}

/**
 * The text cut to the limit, but never through the middle of an emoji: half of one can't be sent.
 * Spaces around it don't count: the next word may follow them.
 */
export function keepWithin(limit: LengthLimit, typed: string): string {
  const { maxlength, customCalcStrLength, customCalcRealLengthFn } = limit
  const text = typed.trim()
  if (maxlength === undefined || lengthOf(text, limit) <= maxlength) return typed
  const fitting = customCalcStrLength ? customCalcRealLengthFn?.(text, maxlength) : maxlength
  return text.slice(0, fitting ?? maxlength).replace(/[\uD800-\uDBFF]$/, '')
}
