/*
 * Takes what pages send for the host to keep: errors for the crash reports, identity lists per
 * fid, and lines for the log.
 */
import { IPC_EVENT } from '#common/ipc/general'
import { LOGS } from '#common/ipc/logs'
import { logger } from '../logs/logger'
import { reportPageError } from '../logs/page-errors'
import { userIdentityIdList } from '../windows/identity-groups'
import { answer } from './answer'

/** What pages let the host know. */
export function takePageReports() {
  answer(IPC_EVENT.SENTRY_CAPTURE_EXCEPTION, (_caller, error) => reportPageError(error))
  answer(IPC_EVENT.UPDATE_USER_IDENTITY_IDS, (_caller, { fid, idList }) =>
    userIdentityIdList.setIdentityList(fid, idList),
  )
}

export function takePageLog() {
  // Without the fallback a missing text would be logged as the word "undefined".
  answer(LOGS.LOG_TO_FILE, (_caller, text) => logger.info('renderer', text ?? ''))
}
