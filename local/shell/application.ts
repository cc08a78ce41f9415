import type { BrowserWindow } from 'electron'

/** What menus, dialogs, the tray and the screen need to know of the application around them. */
export interface Application {
  readonly name: string
  /** The system whose rules the application follows: some of the API exists on one system only. */
  readonly os: NodeJS.Platform
  isReady(): boolean
  quit(): void
  windows(): BrowserWindow[]
  focusedWindow(): BrowserWindow | null
}

export let application: Application = {
  name: 'Electron',
  os: process.platform,
  isReady: () => false,
  quit: () => {},
  windows: () => [],
  focusedWindow: () => null,
}

export function connectApplication(running: Application): void {
  application = running
}
