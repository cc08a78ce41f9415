import type { BrowserWindow } from 'electron'
import { logger } from '../logs/logger'

type GetMainWindow = () => BrowserWindow | undefined

/** Each bridge loads its native engine with itself. Without one the application goes on. */
export function loadEngineBridges(getMainWindow: GetMainWindow) {
  loadVoice(getMainWindow)
  loadIm(getMainWindow)
}

async function loadVoice(getMainWindow: GetMainWindow) {
  try {
    const { registeZvRtcIpc } = await import('../voice/voice-bridge')
    registeZvRtcIpc(getMainWindow)
  } catch (error) {
    logger.error('[ZVRTC]', error)
  }
}

async function loadIm(getMainWindow: GetMainWindow) {
  try {
    const { registryListen } = await import('../im/im-bridge')
    logger.info('ZVIM loaded')
    registryListen(getMainWindow)
  } catch (error) {
    logger.error('[IM/channel] error', error)
  }
  logger.info('[IM/channel] load finished')
}
