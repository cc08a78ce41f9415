/** The captcha vendor's widget, version 3, as far as it is used. */
export interface GeetestWidget {
  appendTo(selector: string): void
  onReady(callback: () => void): void
  onSuccess(callback: () => void): void
  onError(callback: () => void): void
  onClose(callback: () => void): void
  /** Opens the pop-up. */
  verify(): void
  getValidate(): object
  reset(): void
}

/** The vendor's widget of version 4. The callbacks are set in this order, each on the last answer. */
export interface SenseWidget {
  /** Starts the check. */
  sense(): void
  reset(): void
  onSuccess(callback: (result: { challenge: string }) => void): SenseWidget
  onClose(callback: () => void): SenseWidget
  onError(callback: () => void): SenseWidget
}

type Initialiser<Widget> = (options: object, whenReady: (widget: Widget) => void) => void

declare global {
  var initGeetest: Initialiser<GeetestWidget>
  var initSense: Initialiser<SenseWidget>
}
