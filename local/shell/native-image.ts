import { readFileSync } from 'node:fs'
import { jpegSize } from '#common/jpeg-size'

type Format = 'png' | 'jpeg' | 'x-icon'

interface Picture {
  bytes: Buffer
  format: Format
  size: Electron.Size
}

const PNG_SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex')

function readPng(bytes: Buffer): Picture | null {
  if (bytes.length < 24 || !bytes.subarray(0, 8).equals(PNG_SIGNATURE)) return null
  const size = { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) }
  return { bytes, format: 'png', size }
}

function readJpeg(bytes: Buffer): Picture | null {
  const size = jpegSize(bytes)
  return size ? { bytes, format: 'jpeg', size } : null
}

/** Takes the largest picture of a Windows icon file, whose directory writes 256 pixels as 0. */
function readIcon(bytes: Buffer): Picture | null {
  if (bytes.length < 6 || bytes.readUInt32LE(0) !== 0x10000) return null
  const count = bytes.readUInt16LE(4)
  if (count === 0 || bytes.length < 6 + count * 16) return null
  const entries = Array.from({ length: count }, (_, index) => {
    const at = 6 + index * 16
    const start = bytes.readUInt32LE(at + 12)
    return {
      size: { width: bytes.readUInt8(at) || 256, height: bytes.readUInt8(at + 1) || 256 },
      data: bytes.subarray(start, start + bytes.readUInt32LE(at + 8)),
    }
  })
  const largest = entries.reduce((a, b) => (b.size.width > a.size.width ? b : a))
  return readPng(largest.data) ?? { bytes, format: 'x-icon', size: largest.size }
}

/**
 * Holds an encoded picture and its size without decoding it. A resized image therefore keeps its
 * picture and only states the wanted size.
 */
export class NativeImage
  implements
    Pick<
      Electron.NativeImage,
      | 'isEmpty'
      | 'getSize'
      | 'getAspectRatio'
      | 'toPNG'
      | 'toDataURL'
      | 'setTemplateImage'
      | 'isTemplateImage'
    >
{
  readonly #picture: Picture | null
  #isTemplate = false

  private constructor(picture: Picture | null) {
    this.#picture = picture
  }

  static createEmpty(): NativeImage {
    return new NativeImage(null)
  }

  static createFromBuffer(buffer: Buffer): NativeImage {
    const bytes = Buffer.from(buffer)
    return new NativeImage(readPng(bytes) ?? readJpeg(bytes) ?? readIcon(bytes))
  }

  static createFromPath(path: string): NativeImage {
    try {
      return NativeImage.createFromBuffer(readFileSync(path))
    } catch {
      return NativeImage.createEmpty()
    }
  }

  static createFromDataURL(dataURL: string): NativeImage {
    const data = /^data:[^,]*;base64,(.*)$/s.exec(dataURL)?.[1] ?? ''
    return NativeImage.createFromBuffer(Buffer.from(data, 'base64'))
  }

  isEmpty(): boolean {
    return this.#picture === null
  }

  getSize(): Electron.Size {
    return { ...(this.#picture?.size ?? { width: 0, height: 0 }) }
  }

  getAspectRatio(): number {
    const { width, height } = this.getSize()
    return height ? width / height : 1
  }

  toPNG(): Buffer {
    if (!this.#picture) return Buffer.alloc(0)
    if (this.#picture.format !== 'png') {
      throw new Error(`This picture is ${this.#picture.format} and can't be encoded as PNG here`)
    }
    return Buffer.from(this.#picture.bytes)
  }

  /** In the picture's own format, where Electron's is always PNG; pages show both. */
  toDataURL(): string {
    if (!this.#picture) return 'data:image/png;base64,'
    return `data:image/${this.#picture.format};base64,${this.#picture.bytes.toString('base64')}`
  }

  resize(options: Electron.ResizeOptions): NativeImage {
    if (!this.#picture) return NativeImage.createEmpty()
    const ratio = this.getAspectRatio()
    const { width, height } = options
    const size = {
      width: Math.round(width ?? (height ? height * ratio : this.#picture.size.width)),
      height: Math.round(height ?? (width ? width / ratio : this.#picture.size.height)),
    }
    return new NativeImage({ ...this.#picture, size })
  }

  setTemplateImage(isTemplate: boolean): void {
    this.#isTemplate = isTemplate
  }

  isTemplateImage(): boolean {
    return this.#isTemplate
  }
}
