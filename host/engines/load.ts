import { createRequire } from 'node:module'
import { join } from 'node:path'
import { app } from 'electron'
import type { DevtoolsEngine } from '#common/engines/devtools'
import type { ImEngine } from '#common/engines/im'
import type { InputEngine } from '#common/engines/input'
import type { ScreenshotEngine } from '#common/engines/screenshots'
import type { SignEngine } from '#common/engines/sign'
import type { VoiceLibrary } from '#common/engines/voice'

interface Engines {
  sign: SignEngine
  input: InputEngine
  screenshots: ScreenshotEngine
  devtools: DevtoolsEngine
  im: ImEngine
  voice: VoiceLibrary
}

/**
 * Loads one of the native modules: the maker's where the application's resources hold it, for the
 * keyboard the open one of its package, else, while developing, the local one that stands in for it.
 */
export function loadEngine<Name extends keyof Engines>(name: Name): Engines[Name] {
  const require = createRequire(join(app.getAppPath(), 'package.json'))
  const localFolder = app.isPackaged ? undefined : process.env.ZV_LOCAL_ENGINES
  const places = [
    join(process.resourcesPath, makersPlace(name)),
    ...(name === 'input' && hasKeyboard() ? ['uiohook-napi'] : []),
    ...(localFolder ? [join(localFolder, `${name}.cjs`)] : []),
  ]
  const file = places.find((place) => isInstalled(require, place))
  if (!file) throw new Error(`The ${name} engine is not installed`)
  return require(file)
}

/** Tests press the keys themselves, also where there is a display. */
const hasKeyboard = () =>
  !process.env.ZV_SHELL_CONTROL && (process.platform !== 'linux' || Boolean(process.env.DISPLAY))

/** IM and voice engine come for each system and processor apart. */
function makersPlace(name: keyof Engines): string {
  const system = process.platform === 'win32' ? 'windows' : process.platform
  const processor = process.arch === 'ia32' ? 'x86' : process.arch
  switch (name) {
    case 'im':
      return join('ZVIM', system, processor, 'DUVIZOD')
    case 'voice':
      return join('ZVRtc', system, processor, 'RuVovOrorar')
    default:
      return join('engines', name)
  }
}

function isInstalled(require: NodeJS.Require, place: string) {
  try {
    require.resolve(place)
    return true
  } catch {
    return false
  }
}
