import { IPC_EVENT } from '#common/channels/general'
import { BRIDGE, LOOSE } from '#common/channels/loose'
import { createLogger, logger } from '../logs/logger'
import { reportPageError } from '../logs/page-errors'
import { answer, receive } from './answer'

const rendererLogger = createLogger({ logCategory: 'renderer' })

/** Takes the log lines of the bridges and the error reports of the pages. */
export function takePageReports() {
  receive(BRIDGE.LOG, (_sender, { level, values }) => {
    if (level === 'error') rendererLogger.error(...values)
    else rendererLogger.info(...values)
  })
  answer(IPC_EVENT.SENTRY_CAPTURE_EXCEPTION, (_caller, error) => reportPageError(error))
}

export function takePageLog() {
  answer(LOOSE.LOG_TO_FILE, (_caller, text) => logger.info('renderer', text ?? ''))
}
