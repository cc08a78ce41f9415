import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { endChild, startChild } from './children.mjs'
import { PlainError } from './script.mjs'
import { repository } from './targets.mjs'

/**
 * @typedef {object} Addresses
 * @property {string} main
 * @property {string} pc
 * @property {string} passport
 * @property {string} [publicKey]
 * @property {{ websock_url: string, schedule_url: string, schedule_token: string }} voice
 */
/** @typedef {{ account: { nickname: string, password: string }, pid: number }} Access */

/**
 * Starts a local platform and gives its addresses once it listens, or those of the running one.
 * @param {string} dataFolder
 * @param {string[]} [args]
 * @param {(line: string) => void} [print] takes what the platform says later, such as SMS codes
 */
export async function startPlatform(dataFolder, args = [], print = console.log) {
  const program = join(repository, 'build', 'local', 'platform.cjs')
  const child = startChild(process.execPath, [program, `--data-dir=${dataFolder}`, ...args], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  if (!child.stdout) throw new Error('The local platform has no output')
  const lines = createInterface({ input: child.stdout })
  /** @type {string | undefined} */
  const first = await new Promise((resolve) => {
    lines.once('line', (line) => {
      lines.on('line', print)
      resolve(line)
    })
    lines.once('close', resolve)
  })
  if (!first) throw new PlainError('The local platform ended before it listened.')
  child.once('exit', (code, signal) => {
    if (code === 0 || signal === 'SIGTERM') return
    console.error(
      'The local platform has ended unexpectedly. End the application and start it again.',
    )
  })
  return { child, addresses: /** @type {Addresses & Access} */ (JSON.parse(first)) }
}

/**
 * The platform that the settings name, or else the one that keeps this data folder's accounts.
 * @param {object} settings
 * @param {string} [settings.platform]
 * @param {string} settings.dataFolder
 * @param {string} [settings.origin] of the pages, where they aren't served by the application
 */
export async function openPlatform({ platform, dataFolder, origin }) {
  if (platform) {
    return { addresses: await askPlatform(platform), isHere: false, close: async () => {} }
  }
  const { child, addresses } = await startPlatform(
    `${dataFolder}-platform`,
    origin ? [`--origin=${origin}`] : [],
  )
  return { addresses, isHere: addresses.pid === child.pid, close: () => endChild(child) }
}

/**
 * Tells the person at the terminal how to sign in, and how somebody else comes in beside him.
 * @param {{ addresses: Addresses & Access, isHere: boolean }} platform
 * @param {string} dataFolder of the application
 */
export function printAccount(platform, dataFolder) {
  const { nickname, password } = platform.addresses.account
  const place = platform.isHere ? 'here' : 'in the terminal where the local platform was started'
  console.log(`Sign in as ${nickname} with the password ${password}, or with any phone number.`)
  console.log(`SMS codes appear ${place}.`)
  const folder = JSON.stringify(`${dataFolder}-2`)
  const settings = `--platform=${platform.addresses.main} --user-data-dir=${folder}`
  console.log('Somebody else, such as 夏天的汽水 with the same password, comes in beside with')
  console.log(`  npm start -- ${settings}`)
}

/** The addresses of the platform that the first one belongs to. */
async function askPlatform(/** @type {string} */ address) {
  try {
    const reply = await fetch(new URL('/local/addresses', address))
    const addresses = /** @type {Addresses & Access} */ (await reply.json())
    if (addresses.account) return addresses
  } catch {}
  throw new PlainError(`No local platform answers at ${address}.`)
}
