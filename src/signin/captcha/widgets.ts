/** What a solved captcha gives; the platform takes it once. */
export interface CaptchaResult {
  geetest_challenge: string
  geetest_validate: string
  geetest_seccode: string
}

/** The captcha that the platform wants to see solved. */
export interface CaptchaParameters {
  gt: string
  challenge: string
  /** 1 while the captcha service can be reached. */
  success: number | string
}

/** The captcha vendor's widget, version 3. */
export interface GeetestWidget {
  appendTo(selector: string): void
  onReady(callback: (...values: unknown[]) => void): void
  onSuccess(callback: (...values: unknown[]) => void): void
  onError(callback: (...values: unknown[]) => void): void
  onClose(callback: (...values: unknown[]) => void): void
  /** Opens the pop-up. */
  verify(): void
  getValidate(): CaptchaResult
  reset(): void
  destroy(): void
}

/** The vendor's widget of version 4. The callbacks are set in this order, each on the last answer. */
export interface SenseWidget {
  /** Starts the check. */
  sense(): void
  reset(): void
  destroy(): void
  onSuccess(callback: (result: { challenge: string }) => void): SenseWidget
  onClose(callback: () => void): SenseWidget
  onError(callback: (error: unknown) => void): SenseWidget
}

type Initialiser<Widget> = (options: object, whenReady: (widget: Widget) => void) => void

declare global {
  var initGeetest: Initialiser<GeetestWidget> | undefined
  var initSense: Initialiser<SenseWidget> | undefined
}
