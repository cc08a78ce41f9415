import { join } from 'node:path'
import { getUserDataDir, LOG_FOLDER } from '../store/data-folders'
import { LogFile } from './log-file'

const files = new Map<string, LogFile>()

/** The one open file of this name in the log folder. */
export function logFile(name: string): LogFile {
  let file = files.get(name)
  if (!file) {
    if (files.size === 0) process.once('exit', flushLogsSync)
    file = new LogFile(join(getUserDataDir(), LOG_FOLDER, name))
    files.set(name, file)
  }
  return file
}

/** For a process that ends at once; an ordinary exit calls it by itself. */
export function flushLogsSync(): void {
  for (const file of files.values()) file.flushSync()
}
