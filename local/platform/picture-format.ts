import { jpegSize } from '#common/jpeg-size'

export interface PictureFormat {
  fileType: 'png' | 'jpg' | 'gif' | 'bmp' | 'webp'
  width: number
  height: number
}

/** Reads kind and size from the bytes themselves, whatever their file is called. */
export function readPictureFormat(bytes: Buffer): PictureFormat | undefined {
  try {
    const text = (from: number, to: number) => bytes.toString('latin1', from, to)
    if (text(1, 4) === 'PNG') {
      return { fileType: 'png', width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) }
    }
    if (text(0, 3) === 'GIF') {
      return { fileType: 'gif', width: bytes.readUInt16LE(6), height: bytes.readUInt16LE(8) }
    }
    if (text(0, 2) === 'BM') {
      const height = Math.abs(bytes.readInt32LE(22))
      return { fileType: 'bmp', width: bytes.readInt32LE(18), height }
    }
    if (text(8, 12) === 'WEBP') return { fileType: 'webp', ...readWebpSize(bytes) }
    const size = jpegSize(bytes)
    if (size) return { fileType: 'jpg', ...size }
  } catch {
    // The bytes end within the header.
  }
  return undefined
}

function readWebpSize(bytes: Buffer) {
  const kind = bytes.toString('latin1', 12, 16)
  if (kind === 'VP8X') {
    return { width: bytes.readUIntLE(24, 3) + 1, height: bytes.readUIntLE(27, 3) + 1 }
  }
  if (kind === 'VP8L') {
    const sizes = bytes.readUInt32LE(21)
    return { width: (sizes & 0x3fff) + 1, height: ((sizes >> 14) & 0x3fff) + 1 }
  }
  return { width: bytes.readUInt16LE(26) & 0x3fff, height: bytes.readUInt16LE(28) & 0x3fff }
}
