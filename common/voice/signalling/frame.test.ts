import { expect, test } from 'vitest'
import { readAttachInfo, writeAttachInfo } from '#common/voice/signalling/schema.js'
import { decode, encode, textToBytes } from './codec'
import { decodeFrame, encodeFrame } from './frame'

const room = encode(writeAttachInfo, { room_id: 2 ** 52 + 1, user_id: 7 })
const frame = encodeFrame(
  { method: 'BuiltinService.Version', attach_info: room },
  textToBytes('你'),
)

test('A frame tells its sizes and keeps meta and body', () => {
  const header = new DataView(frame.buffer)
  expect([...frame.subarray(0, 4)]).toEqual([...'SOFA'].map((letter) => letter.charCodeAt(0)))
  expect(header.getBigUint64(8, true)).toBe(3n)
  expect(header.getBigUint64(16, true)).toBe(BigInt(frame.length - 24))

  // As Node gives it: somewhere in a larger buffer.
  const inBuffer = new Uint8Array([1, 2, 3, ...frame]).subarray(3)
  const { meta, body } = decodeFrame(inBuffer) ?? {}
  expect(meta).toMatchObject({ method: 'BuiltinService.Version', sequence_id: 0, msg_id: '' })
  expect(body).toEqual(textToBytes('你'))
  const attached = decode(readAttachInfo, meta?.attach_info ?? new Uint8Array())
  expect(attached).toEqual({ room_id: 2 ** 52 + 1, user_id: 7, did: undefined })
})

test('Noise is no frame', () => {
  const withMetaSize = (size: number) => {
    const changed = frame.slice()
    new DataView(changed.buffer).setUint32(4, size, true)
    return changed
  }
  const noise = Uint8Array.from({ length: 400 }, (_, place) => (place * 97 + 31) % 256)
  const noiseInside = encodeFrame({}, noise)
  new DataView(noiseInside.buffer).setUint32(4, noise.length, true)
  const cases = [new ArrayBuffer(0), frame.subarray(0, 20), withMetaSize(4e9), noise, noiseInside]
  // A meta that is cut off in the middle of a field.
  for (const none of [...cases, withMetaSize(10)]) expect(decodeFrame(none)).toBeUndefined()
})
