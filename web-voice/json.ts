import { bytesToText } from '#common/voice/signalling/codec'

/** A message as logs tell it: bytes as the text that they carry, and no signature. */
export function toJson(message: unknown): string {
  return JSON.stringify(message, (key, value) => {
    if (key === 'token') return '***'
    return value instanceof Uint8Array ? bytesToText(value) : value
  })
}
