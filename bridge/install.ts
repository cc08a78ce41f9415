import { api } from './api/api'
import { login } from './api/login'
import { ownEntry } from './entries'
import { answerHost } from './host-requests'
import { logger } from './logger'
import { bridgeInfo } from './window-info'
import { followWindowState } from './window-state'

// Loaded before the page's own modules, which take these globals for granted.
const ownWindow = hostChannel.environment.window
globalThis.__HOST_KIVO_SUBWINDOWINFO__ ??= ownWindow
globalThis.bridgeInfo = bridgeInfo
globalThis.api = api
globalThis.login = login
globalThis.channelBridge = ownEntry(ownWindow.name)
if (ownWindow.name === 'mainWindow') {
  followWindowState()
  answerHost()
}
logger.info('bridge ready', ownWindow.name)
