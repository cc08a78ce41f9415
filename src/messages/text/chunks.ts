import type { TextPayloadPart } from './parts'

const MOST_PARTS = 500
const MOST_CHARACTERS = 4000

/** Cuts a text into pieces that are quickly drawn. */
export function toChunks(parts: readonly TextPayloadPart[]): TextPayloadPart[][] {
  const chunks: TextPayloadPart[][] = []
  let chunk: TextPayloadPart[] = []
  let length = 0
  for (const part of parts.flatMap(cutText)) {
    const size = part.type === 'text' ? part.value.length : 1
    if (chunk.length === MOST_PARTS || length + size > MOST_CHARACTERS) {
      chunks.push(chunk)
      chunk = []
      length = 0
    }
    chunk.push(part)
    length += size
  }
  if (chunk.length > 0) chunks.push(chunk)
  return chunks
}

function cutText(part: TextPayloadPart): TextPayloadPart | TextPayloadPart[] {
  if (part.type !== 'text' || part.value.length <= MOST_CHARACTERS) return part
  const pieces: TextPayloadPart[] = []
  for (let start = 0, end = 0; start < part.value.length; start = end) {
    end = start + MOST_CHARACTERS
    // An emoji has two characters, which belong together.
    if (/[\uD800-\uDBFF]/.test(part.value[end - 1] ?? '')) end--
    pieces.push({ type: 'text', value: part.value.slice(start, end) })
  }
  return pieces
}
