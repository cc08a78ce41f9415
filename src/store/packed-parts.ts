import { chunk } from 'es-toolkit'
import type { ChangedParts } from './page-records'

/** As many characters as a function takes at once. */
const PIECE = 8192

/**
 * Parts as one text for local storage. That counts characters, whatever they are, so that each holds
 * two bytes: it has room for ten million of them.
 */
export function packParts(parts: ChangedParts): string {
  // Neither line has a break of its own: both are JSON.
  const lines = [...parts].flatMap(([part, text]) => [JSON.stringify(part), text ?? 'null'])
  const text = new TextEncoder().encode(lines.join('\n'))
  const bytes = new Uint8Array(text.length + (text.length % 2)).fill(SPACE, text.length)
  bytes.set(text)
  const pairs = new Uint16Array(bytes.buffer)
  let packed = ''
  for (let start = 0; start < pairs.length; start += PIECE) {
    packed += String.fromCharCode(...pairs.subarray(start, start + PIECE))
  }
  return packed
}

const SPACE = 32

export function unpackParts(packed: string): ChangedParts {
  const pairs = Uint16Array.from({ length: packed.length }, (_, index) => packed.charCodeAt(index))
  const lines = new TextDecoder().decode(pairs).split('\n')
  return new Map(
    chunk(lines, 2).map(([part = '', text = '']) => [
      JSON.parse(part),
      text.trimEnd() === 'null' ? null : text,
    ]),
  )
}
