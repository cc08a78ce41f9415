import type { SystemName } from '#common/config/table'
import { thisStart } from './this-start'

const systemsByPlatform: Partial<Record<NodeJS.Platform, SystemName>> = {
  darwin: 'mac',
  win32: 'windows',
  linux: 'linux',
}

/** Every rule that differs by system asks here, so that a start setting can answer instead. */
export const systemName: SystemName =
  thisStart.system ?? systemsByPlatform[process.platform] ?? 'other'

export const isWindows = () => systemName === 'windows'
export const isMacOs = () => systemName === 'mac'
