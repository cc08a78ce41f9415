import { existsSync, readdirSync, rmSync, statSync } from 'node:fs'
import { dirname, extname, join } from 'node:path'
import { build as buildInstaller, Platform } from 'electron-builder'
import sharp from 'sharp'
import { runnerImport } from 'vite'
import { bundle } from './bundle.mjs'
import { PlainError } from './script.mjs'
import { findTargets, repository } from './targets.mjs'

/** Electron's own files, for a computer that can't download them. */
const electronDist = process.env.ZV_ELECTRON
/** The makers' closed modules, as the application looks for them among its resources. */
const modules = process.env.ZV_MODULES

const staging = join(repository, 'build', 'packaged')
const installers = join('build', 'installers')

const systems = {
  windows: Platform.WINDOWS.createTarget('nsis'),
  mac: Platform.MAC.createTarget(['dmg', 'zip']),
  // Nobody installs it there: the folder shows what the packages of the others hold.
  linux: Platform.LINUX.createTarget('dir'),
}

/** @returns {Promise<import('electron-builder').Configuration>} */
async function configure() {
  const { module } = /** @type {{ module: typeof import('../common/config/table') }} */ (
    await runnerImport(join(repository, 'common', 'config', 'table.ts'))
  )
  const { defaults } = module
  return {
    appId: defaults.APP_ID,
    productName: defaults.APP_NAME,
    executableName: defaults.EXECUTABLE_NAME,
    // Windows shows it as the maker of the program.
    extraMetadata: { author: { name: defaults.PUBLISHER_NAME } },
    artifactName: `${defaults.EXECUTABLE_NAME}-\${version}-\${arch}.\${ext}`,
    directories: { output: installers },
    icon: join(staging, 'icon.png'),
    publish: {
      provider: 'generic',
      url: defaults.UPDATE_URL,
      // Without it the updater on Windows would take installers from anybody.
      publisherName: [defaults.PUBLISHER_NAME],
    },
    files: [
      'package.json',
      'resources/**/*',
      { from: join(staging, 'build'), to: 'build', filter: ['**/*', '!**/*.map'] },
      '!**/*.map',
      '!**/node_modules/uiohook-napi/{src,libuiohook,binding.gyp}',
    ],
    extraResources: modules ? [{ from: modules, to: '.' }] : [],
    electronDist,
    asar: true,
    // Its only native module brings a binary for each system.
    npmRebuild: false,
    electronFuses: {
      runAsNode: false,
      enableNodeOptionsEnvironmentVariable: false,
      enableNodeCliInspectArguments: false,
      grantFileProtocolExtraPrivileges: false,
      onlyLoadAppFromAsar: true,
      enableEmbeddedAsarIntegrityValidation: true,
      enableCookieEncryption: true,
    },
    // Elsewhere the application registers itself.
    protocols: { name: defaults.APP_NAME, schemes: [defaults.APP_SCHEMES] },
    mac: {
      entitlements: join('scripts', 'entitlements.mac.plist'),
      entitlementsInherit: join('scripts', 'entitlements.mac.plist'),
      category: 'public.app-category.social-networking',
      extendInfo: { NSMicrophoneUsageDescription: '在语音房间里说话需要使用麦克风' },
    },
  }
}

/** Builds anew: the folders of the builds keep what running applications may still load. */
async function stage() {
  rmSync(staging, { recursive: true, force: true })
  for (const target of findTargets('host', 'preload', 'pages')) {
    const folder = extname(target.output) ? dirname(target.output) : target.output
    await bundle(target, join(staging, folder))
  }
  await sharp(join(repository, 'resources', 'icon.svg'), { density: 600 })
    .resize(1024)
    .png()
    .toFile(join(staging, 'icon.png'))
}

/** @returns {never} */
function explain(/** @type {Error & { code?: string }} */ error) {
  if (!/^(Request|HTTP|Timeout)Error$/.test(error.name)) throw error
  throw new PlainError(
    `There is no package: Electron, or a tool that makes the installer, could not be downloaded (${error.message}).
ZV_ELECTRON=FOLDER takes Electron's files, or its zip file, from this computer.`,
  )
}

/** Electron's program in the folder of its files. */
const programs = { windows: 'electron.exe', mac: 'Electron.app', linux: 'electron' }

/** Says what is missing before anything is built. */
function check(/** @type {keyof typeof systems} */ system) {
  if (system === 'mac' && process.platform !== 'darwin') {
    throw new PlainError('Packages for macOS can only be made on macOS.')
  }
  if (modules && !existsSync(modules)) throw new PlainError(`ZV_MODULES: there is no ${modules}.`)
  if (!modules) {
    console.warn(
      'ZV_MODULES names no folder with the closed modules: the servers will not answer this package.',
    )
  }
  if (!electronDist) return
  if (!existsSync(electronDist)) throw new PlainError(`ZV_ELECTRON: there is no ${electronDist}.`)
  const files = statSync(electronDist).isFile() ? [electronDist] : readdirSync(electronDist)
  const program = programs[system]
  if (!files.some((file) => file === program || file.endsWith('.zip'))) {
    throw new PlainError(`ZV_ELECTRON: there is no ${program} in ${electronDist}.`)
  }
}

const ownSystem = { win32: 'windows', darwin: 'mac' }[String(process.platform)] ?? 'linux'

/** For one of the systems, or the one that this runs on. */
export async function makeInstallers(system = ownSystem) {
  if (!(system in systems)) {
    throw new PlainError(`There are packages for ${Object.keys(systems).join(', ')}.`)
  }
  const known = /** @type {keyof typeof systems} */ (system)
  check(known)
  await stage()
  /** @type {string[]} */
  const folders = []
  const files = await buildInstaller({
    targets: systems[known],
    config: { ...(await configure()), afterPack: ({ appOutDir }) => void folders.push(appOutDir) },
    projectDir: repository,
    publish: 'never',
  }).catch(explain)
  if (files.length === 0) console.log(`No installer, but the application's folder: ${folders}`)
  else
    console.log(`The packages lie in ${installers}${files.map((file) => `\n  ${file}`).join('')}`)
}
