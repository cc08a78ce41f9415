import { expect, test } from 'vitest'
import { NativeImage } from './native-image.ts'

const PNG =
  'iVBORw0KGgoAAAANSUhEUgAAAAMAAAACCAIAAAASFvFNAAAAEUlEQVR4nGP4z8AARAwQCgAf7gP9i18U1AAAAABJRU5ErkJggg=='

/** Start, an application block, a Huffman table (whose marker is no frame header), the frame. */
const JPEG = Buffer.from(
  'ffd8 ffe0 0004 0000 ffc4 0003 00 ff ffc2 0011 08 0102 0203 03 012200 021101 031101 ffd9'.replaceAll(
    ' ',
    '',
  ),
  'hex',
)

function icon(sides: number[], data: Buffer): Buffer {
  const header = Buffer.alloc(6 + 16 * sides.length)
  header.writeUInt16LE(1, 2)
  header.writeUInt16LE(sides.length, 4)
  sides.forEach((side, index) => {
    header.writeUInt8(side % 256, 6 + index * 16)
    header.writeUInt8(side % 256, 7 + index * 16)
    header.writeUInt32LE(data.length, 14 + index * 16)
    header.writeUInt32LE(header.length, 18 + index * 16)
  })
  return Buffer.concat([header, data])
}

test.each([
  ['PNG', Buffer.from(PNG, 'base64'), 3, 2],
  ['JPEG', JPEG, 515, 258],
  ['icon', icon([16, 256, 32], Buffer.from('bitmap')), 256, 256],
  ['icon of PNG', icon([16], Buffer.from(PNG, 'base64')), 3, 2],
  ['text', Buffer.from('no picture at all'), 0, 0],
  ['cut PNG', Buffer.from(PNG, 'base64').subarray(0, 20), 0, 0],
  ['cut JPEG', JPEG.subarray(0, 22), 0, 0],
  ['nothing', Buffer.alloc(0), 0, 0],
])('reads the size of %s', (_, bytes, width, height) => {
  const image = NativeImage.createFromBuffer(bytes)
  expect(image.getSize()).toEqual({ width, height })
  expect(image.isEmpty()).toBe(width === 0)
})

test('a resized image keeps its proportions and its picture', () => {
  const image = NativeImage.createFromDataURL(`data:image/png;base64,${PNG}`)
  const resized = image.resize({ width: 30 })
  expect(resized.getSize()).toEqual({ width: 30, height: 20 })
  expect(resized.toDataURL()).toBe(`data:image/png;base64,${PNG}`)
  expect(image.getSize()).toEqual({ width: 3, height: 2 })
  expect(NativeImage.createFromPath('/no/such/file.png').isEmpty()).toBe(true)
})
