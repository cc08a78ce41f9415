import { randomUUID } from 'node:crypto'
import { rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app, shell } from 'electron'
import { logger } from '../logs/logger'

/** Saves a spreadsheet in the temporary folder. Never fails: nobody waits for its end. */
export async function downloadFileAndOpen({ url, autoOpen }: { url: string; autoOpen: boolean }) {
  if (!url) return
  try {
    const { protocol, pathname } = new URL(url)
    if (protocol !== 'https:' && protocol !== 'http:')
      throw new Error(`Not a web page: ${protocol}`)
    const reply = await fetch(url)
    if (!reply.ok) throw new Error(`The server answered ${reply.status}`)
    const path = join(app.getPath('temp'), `${nameIn(pathname)}.xlsx`)
    await write(path, new Uint8Array(await reply.arrayBuffer()))
    logger.info('File downloaded to ', path)
    if (autoOpen) await open(path)
  } catch (error) {
    logger.error('Download failed:', error)
  }
}

/** Others may use the folder too, and prize codes and winners are for this user alone. */
async function write(path: string, sheet: Uint8Array) {
  const part = `${path}-${randomUUID()}`
  try {
    await writeFile(part, sheet, { mode: 0o600 })
    // A file that is there already would keep its own mode.
    await rename(part, path)
  } finally {
    await rm(part, { force: true })
  }
}

/** What is left of it can neither leave the folder nor mean anything else to a file system. */
function nameIn(pathname: string): string {
  const [name = ''] = pathname.slice(pathname.lastIndexOf('/') + 1).split('.')
  return name.replace(/[^\w%-]/g, '_').slice(0, 200) || 'download'
}

async function open(path: string) {
  const failure = await shell.openPath(path)
  if (failure) logger.error('Error opening file: ', failure)
  else logger.info('File opened successfully')
}
