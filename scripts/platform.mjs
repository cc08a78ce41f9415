import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { endChild, startChild } from './children.mjs'
import { PlainError } from './script.mjs'
import { repository } from './targets.mjs'

/** @typedef {{ main: string, pc: string, passport: string }} Addresses */

/** Starts a local platform and gives its addresses once it listens, or those of the running one. */
export async function startPlatform(
  /** @type {string} */ dataFolder,
  /** @type {string[]} */ ...args
) {
  const program = join(repository, 'build', 'local', 'platform.cjs')
  const child = startChild(process.execPath, [program, `--data-dir=${dataFolder}`, ...args], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  if (!child.stdout) throw new Error('The local platform has no output')
  const lines = createInterface({ input: child.stdout })
  /** @type {string | undefined} */
  const first = await new Promise((resolve) => {
    lines.once('line', resolve)
    lines.once('close', resolve)
  })
  if (!first) throw new PlainError('The local platform ended before it listened.')
  return { child, addresses: /** @type {Addresses} */ (JSON.parse(first)) }
}

/**
 * The platform that the settings name, or else the one that keeps this data folder's accounts.
 * @param {object} settings
 * @param {string} [settings.platform]
 * @param {string} settings.dataFolder
 * @param {string} [settings.origin] of the pages, where they aren't served by the application
 */
export async function openPlatform({ platform, dataFolder, origin }) {
  if (platform) return { addresses: await askPlatform(platform), close: async () => {} }
  const { child, addresses } = await startPlatform(
    `${dataFolder}-platform`,
    ...(origin ? [`--origin=${origin}`] : []),
  )
  return { addresses, close: () => endChild(child) }
}

/** The three addresses of the platform that the first one belongs to. */
async function askPlatform(/** @type {string} */ address) {
  try {
    const reply = await fetch(new URL('/local/addresses', address))
    const { main, pc, passport } = /** @type {Addresses} */ (await reply.json())
    if (main && pc && passport) return { main, pc, passport }
  } catch {}
  throw new PlainError(`No local platform answers at ${address}.`)
}
