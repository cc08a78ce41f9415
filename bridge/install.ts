import { api } from './api/api'
import { login } from './api/login'
import { ownEntry } from './entries'
import { logger } from './logger'
import { bridgeInfo } from './window-info'

// Loaded before the page's own modules, which take these globals for granted.
const ownWindow = hostChannel.environment.window
globalThis.__HOST_KIVO_SUBWINDOWINFO__ ??= ownWindow
globalThis.bridgeInfo = bridgeInfo
globalThis.api = api
globalThis.login = login
globalThis.channelBridge = ownEntry(ownWindow.name)
logger.info('bridge ready', ownWindow.name)
