import { BRIDGE, type LooseSends } from '#common/ipc/loose'

/** Writes into the application's log files, under the scope "renderer". */
export const logger = {
  info: (...values: unknown[]) => write({ level: 'info', values }),
  error: (...values: unknown[]) => write({ level: 'error', values }),
}

function write(line: LooseSends[typeof BRIDGE.LOG]) {
  try {
    hostChannel.send(BRIDGE.LOG, line)
  } catch (error) {
    // Values that can't be copied to the host must not stop the work that logs them.
    console.warn('A line for the log was lost', error)
  }
}
