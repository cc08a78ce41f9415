/*
 * Passes what pages report on to the host's logs: exceptions through `reportPageError`, plain
 * lines through the logger, marked "renderer".
 */
import { IPC_EVENT } from '#common/channels/general'
import { LOOSE } from '#common/channels/loose'
import { logger } from '../logs/logger'
import { reportPageError } from '../logs/page-errors'
import { answer } from './answer'

export function takePageErrors() {
  answer(IPC_EVENT.SENTRY_CAPTURE_EXCEPTION, (_caller, error) => reportPageError(error))
}

export function takePageLog() {
  // A missing text is logged as an empty one.
  answer(LOOSE.LOG_TO_FILE, (_caller, text) => logger.info('renderer', text ?? ''))
}
