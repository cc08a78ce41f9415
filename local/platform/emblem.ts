import { createHash } from 'node:crypto'
import { crc32, deflateSync } from 'node:zlib'

type Colour = readonly [red: number, green: number, blue: number]

const GRADIENTS: readonly (readonly [Colour, Colour])[] = [
  [
    [255, 154, 98],
    [246, 92, 120],
  ],
  [
    [92, 190, 255],
    [88, 112, 240],
  ],
  [
    [96, 214, 166],
    [30, 152, 160],
  ],
  [
    [190, 140, 255],
    [118, 92, 224],
  ],
  [
    [255, 206, 92],
    [240, 138, 72],
  ],
  [
    [122, 206, 210],
    [72, 122, 190],
  ],
]
const STEPS = 64

/** A PNG for accounts and channels without a picture: a mirrored pattern that its name decides. */
export function drawEmblem(name: string, width: number, height: number): Buffer {
  const seed = createHash('md5').update(name).digest()
  const [from, to] = GRADIENTS[(seed[0] ?? 0) % GRADIENTS.length] as (typeof GRADIENTS)[number]
  const blend = (step: number, towards: Colour = to) =>
    from.map((part, i) => Math.round(part + (((towards[i] ?? 0) - part) * step) / STEPS))
  const background = Array.from({ length: STEPS }, (_, step) => blend(step))
  const pattern = background.map((colour) => colour.map((part) => Math.round((part + 510) / 3)))

  // Seven cells across the shorter side; the outer ones stay free.
  const cell = Math.min(width, height) / 7
  const isPattern = (x: number, y: number) => {
    const column = Math.abs(Math.floor((x - width / 2) / cell + 0.5))
    const row = Math.floor((y - height / 2) / cell + 3.5)
    return column < 3 && row > 0 && row < 6 && ((seed[row] ?? 0) >> column) % 2 === 1
  }
  const rows = Buffer.alloc((width + 1) * height)
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      const step = Math.floor(((x / width + y / height) * STEPS) / 2)
      rows[y * (width + 1) + 1 + x] = step + (isPattern(x, y) ? STEPS : 0)
    }
  }
  return encodePng(width, height, Buffer.from([...background, ...pattern].flat()), rows)
}

/** A PNG of one quiet colour, for what has no picture yet. */
export function drawBlank(width: number, height: number): Buffer {
  return encodePng(width, height, Buffer.from([48, 50, 56]), Buffer.alloc((width + 1) * height))
}

/** Each row begins with its filter, 0 for none, followed by one palette position a pixel. */
function encodePng(width: number, height: number, palette: Buffer, rows: Buffer): Buffer {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set([8, 3], 8)
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('PLTE', palette),
    chunk('IDAT', deflateSync(rows, { level: 3 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const frame = Buffer.alloc(body.length + 8)
  frame.writeUInt32BE(data.length, 0)
  body.copy(frame, 4)
  frame.writeUInt32BE(crc32(body), body.length + 4)
  return frame
}
