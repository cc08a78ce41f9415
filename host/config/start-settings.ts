import type { LocalPlatform } from '#common/config/merge'
import type { SystemName } from '#common/config/table'

export interface StartSettings {
  /** The program and the arguments that are meant for the application's own rules. */
  startArguments: string[]
  localPlatform?: LocalPlatform
  /** The system that the application takes itself to run on. */
  system?: SystemName
}

const SETTING = /^--(user-data-dir|remote-debugging-port|platform|os)(?:=(.*))?$/s

/**
 * Splits the arguments of this start, or of a second one, into settings and the rest. Unpackaged
 * runs have the application's folder as their first plain argument, and only they may choose a
 * platform and a system.
 */
export function readStartSettings(
  processArguments: readonly string[],
  isPackaged: boolean,
): StartSettings {
  const [program = '', ...rest] = processArguments
  const folder = isPackaged ? -1 : rest.findIndex((argument) => !argument.startsWith('-'))
  const given = rest.filter((_, index) => index !== folder)
  const settings: StartSettings = {
    startArguments: [program, ...given.filter((argument) => !SETTING.test(argument))],
  }
  if (isPackaged) return settings

  for (const argument of given) {
    const [, name, value = ''] = SETTING.exec(argument) ?? []
    if (name === 'platform') settings.localPlatform = parsePlatform(value)
    if (name === 'os') settings.system = parseSystem(value)
  }
  return settings
}

function parsePlatform(text: string): LocalPlatform {
  const parts = text.split(',')
  const [main, pc, passport] = parts
    .slice(0, 3)
    .map((address) => /^(https?:\/\/[^/\s]+)\/?$/.exec(address)?.[1])
  const [, , , publicKey] = parts
  if (!main || !pc || !passport || parts.length > 4) {
    throw new Error(
      `--platform needs the http addresses of main site, PC API and passport, then the passport's public key, joined by commas: "${text}"`,
    )
  }
  return { main, pc, passport, publicKey }
}

function parseSystem(text: string): SystemName {
  if (text === 'windows' || text === 'mac' || text === 'linux') return text
  throw new Error(`--os is windows, mac or linux: "${text}"`)
}
