import { session } from 'electron'
import { ownOrigins } from '#common/webapi/own-hosts'
import { env } from '../config/env'
import { logger } from '../logs/logger'

/**
 * Drops what the browser keeps of the platform's sites: addresses of pages hold their user's token,
 * and the disk has them in clear.
 */
export async function clearPlatformCache(): Promise<void> {
  try {
    await session.defaultSession.clearData({ dataTypes: ['cache'], origins: ownOrigins(env) })
  } catch (error) {
    logger.error('The cached pages', error)
  }
}
