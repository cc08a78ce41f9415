import { createHash, randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { rename, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { nativeImage } from 'electron'
import { delay } from 'es-toolkit'
import { logger } from '../logs/logger'
import { resource } from '../resources'

/** A notice doesn't wait longer for its picture, which then is there for the next one. */
const PATIENCE = 1000
const LONGEST_LOAD = 20_000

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
  const picture = Buffer.from(await response.arrayBuffer())
  if (nativeImage.createFromBuffer(picture).isEmpty()) throw new Error('This is no picture')
  const part = `${file}-${randomUUID()}`
  await writeFile(part, picture)
  await rename(part, file)
  return file
}
