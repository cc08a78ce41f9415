interface Remedy {
  /** Whether what was missing can be had by now: the place that shows the failure asks and goes on. */
  isMended?: () => Promise<boolean>
}

/** Failures of a route that its user is told in their own words. */
export class BizRouteError extends Error {
  /** @offered */
  readonly isBizError = true
  readonly isMended: Remedy['isMended']

  constructor(
    readonly errorCode: string | number,
    message = '暂无内容',
    { isMended }: Remedy = {},
  ) {
    super(message || '暂无内容')
    this.isMended = isMended
  }
}

/** Thrown where a route can't be entered. */
export class RedirectError extends BizRouteError {
  constructor(
    message: string,
    readonly payload: { redirectTo?: string } = {},
  ) {
    super('redirect', message)
  }
}

/** The entry check of a sub-channel refused. */
export class ChannelRouteError extends BizRouteError {}
