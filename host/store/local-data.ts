import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { getUserDataDir } from './data-folders'

/**
 * The value of a key of "data.json", or its whole record. Throws when the file doesn't parse:
 * callers that can do without it have to catch that.
 */
export function getLocalData(key = ''): unknown {
  const path = join(getUserDataDir(), 'data.json')
  if (!existsSync(path)) writeFileSync(path, '{}')
  const data = JSON.parse(readFileSync(path, 'utf8'))
  return key ? data[key] : data
}
