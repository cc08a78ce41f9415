import { logger } from '../logs/logger'
import { dataFolder } from './data-folders'

/** Where the native IM engine keeps its database. */
export function getImInitPath(): string {
  const folder = dataFolder('.sdkdata', 'imdb')
  logger.info('imdbpath', folder)
  return folder
}

/** Where a native engine writes its own log. */
export function getSDKLogPath(name = 'im'): string {
  const folder = dataFolder('.sdkdata', 'logs', name)
  logger.info('sdkLogpath', folder)
  return folder
}
