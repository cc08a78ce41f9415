import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { parseArgs } from 'node:util'
import { once } from 'es-toolkit'
import { SingleInstance } from '../shell/single-instance'
import type { Addresses } from './hosts'
import { applicationOrigins } from './origins'
import { startPlatform } from './platform'

async function main(): Promise<void> {
  const { values } = parseArgs({
    options: {
      'data-dir': { type: 'string' },
      port: { type: 'string' },
      log: { type: 'string' },
      origin: { type: 'string' },
    },
  })
  const dataDir = values['data-dir']
  if (!dataDir) throw new Error('Say where to keep the data: --data-dir=DIR')
  const note = join(dataDir, 'addresses.json')
  const instance = new SingleInstance(dataDir)
  if (!instance.acquire()) {
    // The rest comes from the running one: the note holds no password, as everybody can read it.
    const { main } = JSON.parse(await readNote(note)) as Addresses
    const access = await fetch(new URL('/local/addresses', main)).catch(() => undefined)
    if (access) {
      process.stdout.write(`${await access.text()}\n`)
      return
    }
    // It may be about to end. While another one starts, there is no note.
    await wait(1000)
    const hasFolder = instance.acquire() || (existsSync(note) && instance.takeOver())
    if (!hasFolder) throw new Error('another one has its folder and does not answer')
  }
  const lastAddresses = readLastAddresses(note)
  rmSync(note, { force: true })
  const platform = await startPlatform({
    dataDir,
    port: Number(values.port ?? 0),
    lastAddresses,
    log: values.log,
    // A second application beside one in development brings its own pages.
    origins: [...applicationOrigins, ...(values.origin?.split(',') ?? [])],
  })
  // However the process ends, short of being killed, nothing is lost.
  process.on('exit', () => {
    platform.save()
    instance.release()
  })
  // At a logout both the system and the script that started it ask.
  const end = once(() => platform.close().finally(() => process.exit()))
  process.on('SIGTERM', end)
  process.on('SIGINT', end)
  writeFileSync(note, `${JSON.stringify(platform.addresses)}\n`)
  process.stdout.write(`${JSON.stringify(platform.access)}\n`)
}

function readLastAddresses(note: string): Partial<Addresses> {
  try {
    return JSON.parse(readFileSync(note, 'utf8'))
  } catch {
    return {}
  }
}

/** Two on one folder would overwrite each other's data: the second one names the first and ends. */
async function readNote(note: string): Promise<string> {
  for (let attempt = 0; attempt < 100; attempt++) {
    try {
      const addresses = readFileSync(note, 'utf8')
      if (addresses.endsWith('\n')) return addresses
    } catch {}
    await wait(50)
  }
  throw new Error('another one has its folder and is not listening')
}

main().catch((error: Error) => {
  process.stderr.write(`The local platform can't start: ${error.message}\n`)
  // Some of its hosts may listen already and would keep the process alive.
  process.exit(1)
})
