const canQuitState = {
  /** Windows close for real instead of hiding. */
  canQuit: false,
  quitWhenCloseMainWindow: false,
}

export const appCanQuit = () => canQuitState.canQuit

export function setAppCanQuit(canQuit: boolean) {
  canQuitState.canQuit = canQuit
}

export const quitWhenCloseMainWindow = () => canQuitState.quitWhenCloseMainWindow

export function setQuitWhenCloseMainWindow(quit: boolean) {
  canQuitState.quitWhenCloseMainWindow = quit
}
