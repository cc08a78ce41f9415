import { LOGS, type LogSends } from '#common/ipc/logs'

/** Writes into the application's log files, under the scope "renderer". */
export const logger = {
  info: (...values: unknown[]) => write({ level: 'info', values }),
  error: (...values: unknown[]) => write({ level: 'error', values }),
}

function write(line: LogSends[typeof LOGS.LOG]) {
  try {
    hostChannel.send(LOGS.LOG, line)
  } catch (error) {
    // Values that can't be copied to the host must not stop the work that logs them.
    console.warn('A line for the log was lost', error)
  }
}
