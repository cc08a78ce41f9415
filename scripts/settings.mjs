import { homedir } from 'node:os'
import { join, resolve } from 'node:path'

/** What the person gave after `npm start --`: two settings for the scripts, the rest passed on. */
export function readSettings(/** @type {string[]} */ args) {
  const read = (/** @type {string} */ name) =>
    args.find((argument) => argument.startsWith(`--${name}=`))?.slice(name.length + 3)
  const dataFolder = read('user-data-dir')
  return {
    platform: read('platform'),
    // Not that of an installed application, which a run from the sources leaves alone.
    dataFolder: dataFolder ? resolve(dataFolder) : join(applicationData(), 'zv-channel-client'),
    rest: args.filter((argument) => !/^--(platform|user-data-dir)=/.test(argument)),
  }
}

function applicationData() {
  const { APPDATA, XDG_CONFIG_HOME } = process.env
  if (process.platform === 'win32' && APPDATA) return APPDATA
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return XDG_CONFIG_HOME || join(homedir(), '.config')
}
