import { toReportable } from './crash-event'
import { crashReports } from './crash-reports'
import { toText } from './line'

/** An error that a page reported, with the values that it sent. */
export class SentryBizError extends Error {
  override name = 'SentryBizError'
  readonly exceptionDetail: string

  constructor(readonly exception?: unknown) {
    super('渲染进程错误上报')
    this.exceptionDetail = JSON.stringify(toReportable(exception)) ?? ''
  }
}

export function reportPageError(values: unknown): void {
  console.error(toText([values]))
  crashReports.captureException(new SentryBizError(values))
}
