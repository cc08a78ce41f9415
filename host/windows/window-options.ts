import { join } from 'node:path'
import { app, type BrowserWindowConstructorOptions } from 'electron'
import type { SubWindowInfo } from '#common/ipc/window'
import { toWindowArgument } from '#common/window-environment'
import { getVersion } from '../config/application'
import { configForPages } from '../config/env'
import { systemName } from '../config/system'
import { resource } from '../resources'

export type WindowType = 'mainWindow' | 'subwindow'

export function windowOptions(
  type: WindowType,
  info: SubWindowInfo,
  options: BrowserWindowConstructorOptions,
): BrowserWindowConstructorOptions {
  return {
    show: false,
    titleBarStyle: 'hidden',
    ...(systemName === 'linux' && { icon: resource('icon.png') }),
    ...(type === 'subwindow' && subWindowDefaults),
    ...options,
    webPreferences: {
      preload: join(app.getAppPath(), 'build', 'preload', 'preload.cjs'),
      contextIsolation: true,
      sandbox: true,
      webSecurity: true,
      nodeIntegration: false,
      // The preload tells of presses in frames too, and gives them nothing.
      nodeIntegrationInSubFrames: true,
      additionalArguments: [
        toWindowArgument({
          window: info,
          platform: systemName,
          version: getVersion(),
          config: configForPages(),
        }),
      ],
    },
  }
}

const subWindowDefaults: BrowserWindowConstructorOptions = {
  autoHideMenuBar: true,
  resizable: false,
  fullscreen: false,
  fullscreenable: false,
  skipTaskbar: true,
  backgroundColor: '#2C2F36',
}
