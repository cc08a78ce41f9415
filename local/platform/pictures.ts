import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { drawBlank, drawEmblem } from './emblem'
import { type PictureFormat, readPictureFormat } from './picture-format'
import { media } from './seeds/media'

export interface StoredPicture extends PictureFormat {
  id: string
  md5: string
  size: number
}

/** Ids of the pictures that accounts and channels have until they choose one. */
export const avatarOf = (id: number) => `avatar-${id}.png`
export const bannerOf = (id: number) => `banner-${id}.png`

/** Pictures as files, named after their content, so that an id never changes its picture. */
export class PictureStore {
  constructor(private folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  /** Answers nothing for bytes that are no picture. */
  add(bytes: Buffer): StoredPicture | undefined {
    const format = readPictureFormat(bytes)
    if (!format) return undefined
    const md5 = createHash('md5').update(bytes).digest('hex')
    const id = `${md5}.${format.fileType}`
    const file = join(this.folder, id)
    if (!existsSync(file)) writeFileSync(file, bytes)
    return { id, md5, size: bytes.length, ...format }
  }

  /** The picture as it is seen, with a shorter side of at most so many pixels. */
  async reduce(id: string, side: number): Promise<Buffer | undefined> {
    const file = join(this.folder, `${side}-${id}`)
    const stored = await readFile(file).catch(() => undefined)
    if (stored) return stored
    const picture = await this.read(id)
    if (!picture) return undefined
    const reduced = await reducePicture(picture, side, id.endsWith('.gif')).catch(() => picture)
    await writeFile(file, reduced)
    return reduced
  }

  async read(id: string): Promise<Buffer | undefined> {
    const first = media.get(id)
    if (first) return first
    if (id === 'blank.png') return drawBlank(320, 180)
    if (/^avatar-\d+\.png$/.test(id)) return drawEmblem(id, 200, 200)
    if (/^banner-\d+\.png$/.test(id)) return drawEmblem(id, 480, 160)
    if (!/^[0-9a-f]{32}\.[a-z]+$/.test(id)) return undefined
    return readFile(join(this.folder, id)).catch(() => undefined)
  }
}

/** Fails where sharp has no native part for the machine, so that only pictures miss it. */
async function reducePicture(picture: Buffer, side: number, animated: boolean): Promise<Buffer> {
  const { default: sharp } = await import('sharp')
  return sharp(picture, { limitInputPixels: false, animated })
    .autoOrient()
    .resize({ width: side, height: side, fit: 'outside', withoutEnlargement: true })
    .toBuffer()
}
