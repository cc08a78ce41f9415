const ESCAPED: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '"': '&quot;',
  '>': '&gt;',
  "'": '&#39;',
  ' ': '&nbsp;',
  '\n': '<br/>',
}

const SERVER_ENTITIES: Readonly<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&nbsp;': ' ',
  '&quot;': '"',
  '&#039;': "'",
}

const ENTITIES: Readonly<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&quot;': '"',
  '&gt;': '>',
  '&nbsp;': ' ',
  '<br/>': '\n',
}

/** @offered */
export function htmlSpecialChars(value?: string | number | null): string {
  return String(value || '').replace(/[&<">' \n]/g, (character) => ESCAPED[character] ?? character)
}

/** Turns `htmlSpecialChars` back, in one pass: an escaped entity stays the text that it was. */
export function reverseEscapeChar(text: string): string
export function reverseEscapeChar<Value>(value: Value): Value
export function reverseEscapeChar(value: unknown) {
  if (typeof value !== 'string') return value
  return value.replace(/&[a-z]+;|<br\/>|&#(\d+);/g, (entity, code?: string) =>
    code === undefined ? (ENTITIES[entity] ?? entity) : (toCharacter(Number(code)) ?? entity),
  )
}

/** For texts that the server escaped, such as room names and titles. */
export function descaledChar(text: string): string
export function descaledChar<Value>(value: Value): Value
export function descaledChar(value: unknown) {
  if (typeof value !== 'string') return value
  return value.replace(/&[a-z#\d]+;/g, (entity) => SERVER_ENTITIES[entity] ?? entity)
}

function toCharacter(code: number): string | undefined {
  const isHalfOfPair = code >= 0xd800 && code <= 0xdfff
  return code > 0 && code <= 0x10ffff && !isHalfOfPair ? String.fromCodePoint(code) : undefined
}
