import { session } from 'electron'
import { withTimeout } from 'es-toolkit'
import { ownOrigins } from '#common/webapi/own-hosts'
import { env } from '../config/env'
import { logger } from '../logs/logger'

/** A browser that hangs must not keep the application open. */
const PATIENCE = 3000

/**
 * Drops what the browser keeps of the platform's sites: addresses of pages hold their user's token,
 * and the disk has them in clear.
 */
export async function clearPlatformCache(): Promise<void> {
  const { defaultSession } = session
  const options = { dataTypes: ['cache' as const], origins: ownOrigins(env) }
  try {
    await withTimeout(() => defaultSession.clearData(options), PATIENCE)
  } catch (error) {
    logger.error('The cached pages', error)
  }
}
