import { formatLine, type Level } from './line'
import { logFile } from './log-files'

type Write = (...values: unknown[]) => void

export interface Logger {
  error: Write
  warn: Write
  info: Write
  /** For callers that log in more detail than the files keep. */
  debug: Write
}

/** A logger that writes to the file of its category; the call never waits for the disk. */
export function createLogger({ logCategory = 'default' } = {}): Logger {
  // Categories hold ids of accounts, which must not lead out of the log folder.
  const fileName = `${logCategory.replace(/[\\/:*?"<>|]/g, '_')}.log`
  const at =
    (level: Level): Write =>
    (...values) =>
      logFile(fileName).append(formatLine(new Date(), level, logCategory, values))
  return { error: at('error'), warn: at('warn'), info: at('info'), debug() {} }
}

export const logger = createLogger()
