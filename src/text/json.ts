import { getSetting } from '../services/settings'

/** The value, or nothing where the text is no JSON. */
export function parseJson(text?: string | null): unknown {
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return undefined
  }
}

/** For texts whose fields are read right away: what is no JSON reads as an empty record. */
export const GSON = {
  parse<Value = Record<string, unknown>>(text?: string | null): Value {
    const value = parseJson(text)
    if (value === undefined && getSetting('DEBUG')) console.error('A text is no JSON')
    return (value ?? {}) as Value
  },
  stringify: (value: unknown) => JSON.stringify(value),
}
