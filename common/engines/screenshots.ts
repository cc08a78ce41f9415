export interface ScreenshotOptions {
  singleWindow: boolean
  appName: string
  lang: { operation_ok_title: string; operation_cancel_title: string }
}

/** Arguments of the tool's events; pictures are PNG bytes. */
export interface ScreenshotEvents {
  onStartedCapture: []
  onEndedCapture: []
  ok: [picture: Uint8Array]
  save: [picture: Uint8Array]
  cancel: []
  error: [error: Error]
}

export interface ScreenshotTool {
  /** May fail at once or later. */
  startCapture(): void | Promise<void>
  endCapture(): void
  once<Name extends keyof ScreenshotEvents>(
    name: Name,
    listener: (...values: ScreenshotEvents[Name]) => void,
  ): unknown
  off<Name extends keyof ScreenshotEvents>(
    name: Name,
    listener: (...values: ScreenshotEvents[Name]) => void,
  ): unknown
}

export interface ScreenshotEngine {
  Screenshots: new (options: ScreenshotOptions) => ScreenshotTool
}
