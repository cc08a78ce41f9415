import { powerMonitor } from 'electron'
import { safeStart, safeStop } from '../input/input-hook'
import { logger } from '../logs/logger'

export function installPowerHooks() {
  powerMonitor.on('suspend', safeStop)
  powerMonitor.on('lock-screen', safeStop)
  powerMonitor.on('resume', safeStart)
  powerMonitor.on('unlock-screen', () => {
    logger.info('The system is unlock screen')
    safeStart()
  })
}
