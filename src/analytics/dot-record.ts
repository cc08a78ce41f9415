type Fields = Record<string, unknown>

const text = (value: unknown) => String(value)
const number = (value: unknown) => Number(value)
const unchanged = (value: unknown) => value

/** Key on the wire, the name that callers may use instead, and the kind of value. */
const DOT_FIELD_MAP = [
  ['d', 'did', text],
  ['i', 'uid', number],
  ['ac', 'action_code', text],
  ['e', 'event_id', number],
  ['t', 'type', number],
  ['ver', 'version', text],
  ['r', 'room_id', number],
  ['cid', 'cate_id', number],
  ['tid', 'tag_id', number],
  ['chid', 'child_id', number],
  ['p', 'pos', number],
  ['dur', 'duration', number],
  ['ext', 'ext', unchanged],
  ['key', 'key', text],
] as const

/** One user action as the dot server takes it. */
export interface StreamDot extends Fields {
  ac?: string
  e?: number
  t?: number
  ext: Fields
}

/** Drops what isn't in the table. */
export function toStreamDot(record: Fields): StreamDot {
  const dot: Fields = {}
  for (const [key, name, convert] of DOT_FIELD_MAP) {
    const value = record[key] ?? record[name]
    if (value !== undefined && value !== null) dot[key] = convert(value)
  }
  return { ext: {}, ...dot }
}

/** The action as later dots name it. */
export const toActionText = ({ ac, e, t }: StreamDot) => `${ac}.${e}.${t}`

/** The query of a beacon: texts as they are, anything else as JSON. */
export function toBeaconQuery(fields: Fields): string {
  return Object.entries(fields)
    .map(([name, value]) => {
      const written = typeof value === 'string' ? value : JSON.stringify(value)
      return `${name}=${encodeURIComponent(written)}`
    })
    .join('&')
}
