import { accessSync, constants, mkdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { PlainError } from './script.mjs'

/** What the person gave after `npm start --`: two settings for the scripts, the rest passed on. */
export function readSettings(/** @type {string[]} */ args) {
  const read = (/** @type {string} */ name) =>
    args.find((argument) => argument.startsWith(`--${name}=`))?.slice(name.length + 3)
  // Not that of an installed application, which a run from the sources leaves alone.
  const dataFolder = resolve(read('user-data-dir') || join(applicationData(), 'zv-channel-client'))
  try {
    mkdirSync(dataFolder, { recursive: true })
    accessSync(dataFolder, constants.W_OK)
  } catch {
    throw new PlainError(
      `Nothing can be kept in ${dataFolder}. Choose a folder: --user-data-dir=DIR`,
    )
  }
  return {
    platform: read('platform'),
    dataFolder,
    rest: args.filter((argument) => !/^--(platform|user-data-dir)=/.test(argument)),
  }
}

function applicationData() {
  const { APPDATA, XDG_CONFIG_HOME } = process.env
  if (process.platform === 'win32' && APPDATA) return APPDATA
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return XDG_CONFIG_HOME || join(homedir(), '.config')
}
