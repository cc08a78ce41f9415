import { createHash, randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { rename, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { nativeImage } from 'electron'
import { delay } from 'es-toolkit'
import { jpegSize } from '#common/jpeg-size'
import { logger } from '../logs/logger'
import { resource } from '../resources'

/** A notice doesn't wait longer for its picture, which then is there for the next one. */
const PATIENCE = 1000
const LONGEST_LOAD = 20_000
/** Few bytes can hold a picture that takes gigabytes, here and where the notice is drawn. */
const MOST_PIXELS = 16_000_000
const MOST_BYTES = 10 * 1024 ** 2
/** The signature and the beginning of the header, which the size follows. */
const PNG_START = Buffer.from('\x89PNG\r\n\x1a\n\0\0\0\rIHDR', 'latin1')

const applicationIcon = () => resource('icon.png')

/** The file of a picture from the web, or the application's icon. */
export async function getIcon(address?: string): Promise<string> {
  if (!address || !/^https?:/i.test(address)) return applicationIcon()
  const name = createHash('md5').update(address).digest('hex')
  const file = join(tmpdir(), `${name}.zvimage`)
  if (existsSync(file)) return file
  const loaded = load(address, file).catch((error) => {
    logger.info('No picture for a notice', error)
    return applicationIcon()
  })
  return Promise.race([loaded, delay(PATIENCE).then(applicationIcon)])
}

/** Only a complete picture gets the name by which it is found again. */
async function load(address: string, file: string): Promise<string> {
  const response = await fetch(address, { signal: AbortSignal.timeout(LONGEST_LOAD) })
  if (!response.ok) throw new Error(`Status ${response.status}`)
  const parts: Uint8Array[] = []
  let length = 0
  for await (const bytes of response.body ?? []) {
    length += bytes.length
    if (length > MOST_BYTES) throw new Error('The picture is too long')
    parts.push(bytes)
  }
  const picture = Buffer.concat(parts)
  const { width, height } = sizeOf(picture)
  if (width * height > MOST_PIXELS) throw new Error('The picture is too large')
  if (nativeImage.createFromBuffer(picture).isEmpty()) throw new Error('This is no picture')
  const part = `${file}-${randomUUID()}`
  await writeFile(part, picture)
  await rename(part, file)
  return file
}

function sizeOf(picture: Buffer): { width: number; height: number } {
  const size = picture.subarray(0, PNG_START.length).equals(PNG_START)
    ? { width: picture.readUInt32BE(16), height: picture.readUInt32BE(20) }
    : jpegSize(picture)
  if (!size) throw new Error('This is no picture')
  return size
}
