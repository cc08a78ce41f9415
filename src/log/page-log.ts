import type {} from '#bridge/globals'

/** Whether the page was opened for debugging. */
export const getIsDebug = () => /plonx_debug|zvdg/i.test(globalThis.location?.href ?? '')

type Logger = Pick<Console, 'log' | 'debug' | 'info' | 'warn' | 'error'>

function withScope(scope: string): Logger {
  const marks = ['[zv-channel]', `[${scope}]`]
  return {
    log: console.log.bind(console, ...marks),
    debug: console.debug.bind(console, ...marks),
    info: console.info.bind(console, ...marks),
    warn: console.warn.bind(console, ...marks),
    error: console.error.bind(console, ...marks),
  }
}

export const defaultLogger: Logger = getIsDebug() ? console : withScope('first')

/** Lines that begin with "info" go to the host's log file, all others to the console. */
export function logToFile(...values: unknown[]) {
  if (values[0] !== 'info') {
    defaultLogger.info(...values)
    return
  }
  api.logToFile(toJson(values))
}

function toJson(values: unknown[]): string {
  try {
    return JSON.stringify(values)
  } catch {
    return 'object'
  }
}
