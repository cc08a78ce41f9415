import { app, type BrowserWindow } from 'electron'
import { loadEngine } from '../engines/load'
import { tell } from '../ipc/answer'
import { logger } from '../logs/logger'
import { loginRecord } from '../signin/login-record'
import { holdQuit } from '../startup/hold-quit'
import { getSDKLogPath } from '../store/engine-folders'
import { answerRequests } from './answer-requests'
import { ZVIMPRroxy } from './engine-driver'
import { writeIntegersAsText } from './json-integers'

const engine = loadEngine('im')
writeIntegersAsText()
logger.info('IM module loaded', app.getAppPath(), getSDKLogPath('im'), getSDKLogPath('rtc'))

/** Answers the IM requests of the main window's page until the application quits. */
export function registryListen(getMainWindow: () => BrowserWindow | undefined) {
  const im = new ZVIMPRroxy(engine, (channel, value) => {
    const page = getMainWindow()?.webContents
    if (page) tell(page, channel, value)
  })
  answerRequests(im)
  // The page signs him out too, unless it ends with him.
  loginRecord.on('userChange', ({ token }) => {
    if (token) im.clearInnerState().catch((error) => logger.error('IM logout', error))
  })
  cleanBeforeQuit(im)
}

/** Holds the quit back once, until the server knows that the user has gone. */
function cleanBeforeQuit(im: ZVIMPRroxy) {
  app.once('will-quit', (event) =>
    holdQuit(event, async () => {
      logger.info('will-quit，清理IMSDK')
      await im.onlyClean().catch((error) => logger.error('will-quit，清理IMSDK', error))
    }),
  )
}
