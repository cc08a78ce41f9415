/** The decimal integer that the value's text begins with. */
export function integerOf(value: unknown): number | undefined {
  const integer = Number.parseInt(String(value), 10)
  return Number.isNaN(integer) ? undefined : integer
}

export function bigIntegerOf(value: unknown): bigint {
  return BigInt(integerOf(value) ?? 0)
}

/** 64-bit integers as text, which keeps every digit; anything else as it is. */
export function decimalText<Value>(value: Value): Exclude<Value, bigint> | string {
  return typeof value === 'bigint' ? value.toString() : (value as Exclude<Value, bigint>)
}

export function nowInSeconds(): number {
  return Math.trunc(Date.now() / 1000)
}

/** Whole seconds of a time in milliseconds; nothing for a missing one and for 0. */
export function secondsOf(milliseconds: unknown): number | undefined {
  const integer = integerOf(milliseconds)
  return integer ? Math.trunc(integer / 1000) : undefined
}
