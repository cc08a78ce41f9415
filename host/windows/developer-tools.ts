import { app } from 'electron'
import type { DevtoolsEngine } from '#common/engines/devtools'
import { loadEngine } from '../engines/load'
import type { BaseWindow } from './base-window'
import { openWindows } from './open-windows'

let tools: DevtoolsEngine | undefined

/** Loads the tools on first use, which most runs never come to. */
export function showDeveloperTools(window: BaseWindow) {
  if (!tools) {
    tools = loadEngine('devtools')
    for (const open of openWindows.values()) addDeveloperView(open)
  }
  tools.activateView(window.uniqueId)
  tools.show()
}

export function openDeveloperToolsByKey() {
  app.on('browser-window-created', (_event, { webContents }) => {
    webContents.on('before-input-event', (_input, { type, key }) => {
      if (type === 'keyDown' && key === 'F12') webContents.toggleDevTools()
    })
  })
}

export function addDeveloperView({ uniqueId, window, name }: BaseWindow) {
  tools?.addView(uniqueId, window, name)
}

export function removeDeveloperView({ uniqueId }: BaseWindow) {
  tools?.removeView(uniqueId)
}
