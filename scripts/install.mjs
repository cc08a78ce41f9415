import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { PlainError } from './script.mjs'
import { repository } from './targets.mjs'

export function installPackages() {
  if (hasPackages()) return
  console.log('Installing the packages of package-lock.json …')
  const command = ['npm', 'ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error']
  // Some packages ask for a newer Node than what is used of them needs. Without a network npm would
  // first wait for it, also for what it has.
  command.push('--no-engine-strict', '--prefer-offline')
  if (!run(command)) throw new PlainError(`"${command.join(' ')}" failed. See its messages above.`)
}

/** Whether node_modules holds the versions of the lock file. Its own list may tell of more. */
function hasPackages() {
  const read = (/** @type {string} */ file) =>
    /** @type {Record<string, { version?: string, optional?: boolean }>} */ (
      JSON.parse(readFileSync(join(repository, file), 'utf8')).packages
    )
  try {
    const installed = read('node_modules/.package-lock.json')
    return Object.entries(read('package-lock.json')).every(
      ([path, { version, optional }]) =>
        path === '' ||
        optional ||
        (installed[path]?.version === version && existsSync(join(repository, path))),
    )
  } catch {
    return false
  }
}

/** The installed Electron binary, which its npm package doesn't bring along. */
function findElectron() {
  const folder = join(repository, 'node_modules', 'electron')
  try {
    const binary = join(folder, 'dist', readFileSync(join(folder, 'path.txt'), 'utf8'))
    return existsSync(binary) ? binary : undefined
  } catch {
    return undefined
  }
}

function installElectron() {
  if (findElectron()) return
  console.log('Installing Electron …')
  run([process.execPath, join(repository, 'node_modules', 'electron', 'install.js')])
  if (!findElectron()) throw new PlainError('Electron could not be installed: npx install-electron')
}

export function findChromium() {
  return (
    process.env.ZV_CHROMIUM || findProgram('chromium', 'chromium-browser', 'google-chrome') || ''
  )
}

/**
 * Installs what the application runs in: Electron, or Chromium for its stand-in. Gives Electron's
 * binary where that is the one.
 */
export function prepareShell() {
  installPackages()
  if (process.platform !== 'linux') installElectron()
  // Electron can't do without a display, the stand-in can.
  const electron = process.platform !== 'linux' || hasDisplay() ? findElectron() : undefined
  if (electron) return electron
  installSystemPackages()
  if (!hasDisplay()) console.log('There is no display: the windows stay invisible.')
}

const hasDisplay = () => Boolean(process.env.DISPLAY)

/** Installs Chromium, fonts and, for a display, what moves windows on it and takes its picture. */
export function installSystemPackages() {
  const languages = spawnSync('fc-list', [':', 'lang'], { encoding: 'utf8' }).stdout ?? ''
  const fonts = [
    !/\bzh-cn\b/.test(languages) && 'fonts-wqy-microhei',
    !/\bund-zsye\b/.test(languages) && 'fonts-noto-color-emoji',
    !languages && 'fontconfig',
  ]
  const programs = [
    !findChromium() && 'chromium',
    hasDisplay() && !findProgram('xdotool') && 'xdotool',
    hasDisplay() && !findProgram('wmctrl') && 'wmctrl',
    hasDisplay() && !findProgram('import') && 'imagemagick',
  ]
  const missing = [...programs, ...fonts].filter((name) => typeof name === 'string')
  if (missing.length === 0 || installWithApt(missing)) return
  const command = findProgram('apt-get') ? 'apt-get install --no-install-recommends ' : ''
  const advice = `Please install these system packages: ${command}${missing.join(' ')}`
  if (!findChromium()) {
    throw new PlainError(
      `${advice}\nA Chromium in another place is found through the setting ZV_CHROMIUM=/path/to/chromium.`,
    )
  }
  console.warn(`${advice}\nUntil then some text or windows will not look right.`)
}

function installWithApt(/** @type {string[]} */ names) {
  const asRoot = findProgram('apt-get') && administrator()
  if (!asRoot) return false
  console.log(`Installing system packages: ${names.join(' ')} …`)
  const apt = [...asRoot, 'env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get']
  run([...apt, 'update'], 'ignore')
  return run([...apt, 'install', '--yes', '--no-install-recommends', ...names], 'ignore')
}

/** What to put before a command so that it runs as root, if there is a way. */
function administrator() {
  if (process.getuid?.() === 0) return []
  if (!findProgram('sudo')) return undefined
  if (spawnSync('sudo', ['-n', 'true'], { stdio: 'ignore' }).status === 0) return ['sudo', '-n']
  if (!process.stdin.isTTY) return undefined
  console.log('sudo may ask for your password, to install system packages.')
  return ['sudo']
}

function run(
  /** @type {string[]} */ [program = '', ...args],
  /** @type {'inherit' | 'ignore'} */ output = 'inherit',
) {
  const { status } = spawnSync(program, args, {
    cwd: repository,
    stdio: ['inherit', output, 'inherit'],
    // npm is a batch file there.
    shell: process.platform === 'win32' && program === 'npm',
  })
  return status === 0
}

function findProgram(/** @type {string[]} */ ...names) {
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  return names
    .flatMap((name) => folders.map((folder) => join(folder, name)))
    .find((path) => {
      try {
        accessSync(path, constants.X_OK)
        return true
      } catch {
        return false
      }
    })
}
