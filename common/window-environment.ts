import type { Configuration } from './config/merge'
import type { SubWindowInfo } from './ipc/window'

/** What the host hands to every window with its start, readable before the page's first module. */
export interface WindowEnvironment {
  window: SubWindowInfo
  platform: 'mac' | 'windows' | 'linux' | 'other'
  version: string
  /** The merged configuration table, without the host's process environment. */
  config: Configuration
}

const ARGUMENT = '--window-environment='

export function toWindowArgument(environment: WindowEnvironment): string {
  return ARGUMENT + encodeURIComponent(JSON.stringify(environment))
}

export function readWindowArgument(processArguments: readonly string[]): WindowEnvironment {
  const argument = processArguments.find((text) => text.startsWith(ARGUMENT))
  if (!argument) throw new Error('The window was started without its environment')
  return JSON.parse(decodeURIComponent(argument.slice(ARGUMENT.length)))
}
