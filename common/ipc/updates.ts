/** What the updater tells the main window's page. */
export const UPDATES = {
  UPDATE_FOUND: 'updateAvailable',
  UPDATE_NOT_FOUND: 'updateNotAvailable',
  UPDATE_PROGRESS: 'downloadProgress',
  UPDATE_DOWNLOADED: 'updateDownLoaded',
  UPDATE_FAILED: 'updateError',
  PRINT_UPDATER_MESSAGE: 'printUpdaterMessage',
} as const

export interface UpdateEvents {
  [UPDATES.UPDATE_FOUND]: { info: { version: string } }
  [UPDATES.UPDATE_NOT_FOUND]: Record<string, never>
  [UPDATES.UPDATE_PROGRESS]: { progress: { percent: number } }
  [UPDATES.UPDATE_DOWNLOADED]: unknown
  [UPDATES.UPDATE_FAILED]: { error: unknown }
  [UPDATES.PRINT_UPDATER_MESSAGE]: unknown
}
