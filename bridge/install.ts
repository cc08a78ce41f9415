import { OUT_EVENT } from '#common/im/events'
import { api } from './api/api'
import { login } from './api/login'
import { ownEntry } from './entries'
import { answerHost } from './host-requests'
import { IMMiddleware } from './im/im-middleware'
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
  globalThis.pzim = IMMiddleware
  globalThis.IM_EVENT = OUT_EVENT
  const { WEB_IM_URL } = hostChannel.environment.config
  if (WEB_IM_URL)
    globalThis.createWebChat = async () => {
      const { WebChat } = await import('./im/web-chat')
      return new WebChat(WEB_IM_URL)
    }
}
logger.info('bridge ready', ownWindow.name)
