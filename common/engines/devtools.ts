/** The part of a shell window that the developer tools need. */
export interface InspectedWindow {
  isDestroyed(): boolean
  webContents: { openDevTools?(): void }
}

/** One tool for all windows: every window has a view in it, and one view is active. */
export interface DevtoolsEngine {
  addView(key: string, window: InspectedWindow, name: string): void
  /** Brings the view of this key to the front, without showing the tool. */
  activateView(key: string): void
  removeView(key: string): void
  show(): void
}
