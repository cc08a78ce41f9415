import { logger } from '../logs/logger'
import { dataFolder } from './data-folders'

/** Data of the native engines. */
export const getSDKBaseDataPath = (...names: string[]) => dataFolder('.sdkdata', ...names)

/** Where the native IM engine keeps its database. */
export function getImInitPath(): string {
  const folder = getSDKBaseDataPath('imdb')
  logger.info('imdbpath', folder)
  return folder
}

/** Where a native engine writes its own log. */
export function getSDKLogPath(name = 'im'): string {
  const folder = getSDKBaseDataPath('logs', name)
  logger.info('sdkLogpath', folder)
  return folder
}
