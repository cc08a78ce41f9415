export const LOGS = {
  /** Asked for by pages. */
  LOG_TO_FILE: 'log_to_file_from_render',
  /** Lines of the bridge itself. */
  LOG: '@bridge/log',
} as const

export interface LogCalls {
  [LOGS.LOG_TO_FILE]: (text: unknown) => void
}

export interface LogSends {
  [LOGS.LOG]: { level: 'info' | 'error'; values: unknown[] }
}
