import type {} from '#bridge/globals'
import { defaults } from '#common/config/table'

/**
 * A value of this window's configuration. Outside a window, as in unit tests, the build's default
 * stands in.
 */
export function getSetting(key: keyof typeof defaults): string {
  return globalThis.hostChannel?.environment.config[key] ?? defaults[key]
}
