/** Failures of a route that its user is told in their own words. */
export class BizRouteError extends Error {
  readonly isBizError = true

  constructor(
    readonly errorCode: string | number,
    message = '暂无内容',
  ) {
    super(message || '暂无内容')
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

/**
 * The entry check of a sub-channel refused.
 * @planned
 */
export class ChannelRouteError extends BizRouteError {}
