import { setTimeout as wait } from 'node:timers/promises'
import { globalShortcut } from 'electron'
import type { ScreenshotEvents, ScreenshotTool } from '#common/engines/screenshots'
import type { CaptureMethod, CaptureResult } from '#common/ipc/general'
import { env } from '../config/env'
import { deferred } from '../deferred'
import { loadEngine } from '../engines/load'
import { logger } from '../logs/logger'
import type { BaseWindow } from '../windows/base-window'
import { askScreenCapturePermission, hasScreenCapturePermission } from './permission'

const WITHOUT_WINDOW = 2
/** Until a hidden window is gone from the screen. */
const UNTIL_HIDDEN = 100

type Outcome = Pick<CaptureResult, 'type'> & { buffer?: Uint8Array }

/** Lets the user take a picture of his screen, one at a time in the whole application. */
export class ScreenCapture {
  #isCapturing = false
  #tool: ScreenshotTool | undefined

  /** The first picture would wait for the tool. */
  prepare() {
    try {
      this.#openTool()
    } catch (error) {
      logger.error('[screenshot]', error)
    }
  }

  async doScreenshots(caller: BaseWindow, method: CaptureMethod): Promise<CaptureResult> {
    // A window that comes forward now would get into the other picture.
    if (this.#isCapturing) return { type: 'isCapturing', payload: { method } }
    this.#isCapturing = true
    try {
      const { type, ...picture } = await this.#capture(caller, method)
      return { type, payload: { ...picture, method } }
    } finally {
      this.#isCapturing = false
      if (!caller.destoryed) caller.show()
    }
  }

  async #capture(caller: BaseWindow, method: CaptureMethod): Promise<Outcome> {
    if (!hasScreenCapturePermission()) {
      askScreenCapturePermission().catch((error) => logger.error('[screenshot]', error))
      return { type: 'noPermission' }
    }
    if (method === WITHOUT_WINDOW) {
      caller.hide()
      await wait(UNTIL_HIDDEN)
    }
    return take(this.#openTool())
  }

  #openTool() {
    const { Screenshots } = loadEngine('screenshots')
    this.#tool ??= new Screenshots({
      singleWindow: true,
      appName: env.APP_NAME,
      lang: { operation_ok_title: '完成', operation_cancel_title: '退出截图' },
    })
    return this.#tool
  }
}

/** Completes with the first that the tool tells of its end, or fails with it. */
async function take(tool: ScreenshotTool): Promise<Outcome> {
  const { promise, resolve, reject } = deferred<Outcome>()
  const ends: (() => void)[] = []
  function once<Name extends keyof ScreenshotEvents>(
    name: Name,
    listener: (...values: ScreenshotEvents[Name]) => void,
  ) {
    tool.once(name, listener)
    ends.push(() => tool.off(name, listener))
  }
  once('onStartedCapture', () => globalShortcut.register('Escape', () => tool.endCapture()))
  once('ok', (buffer) => resolve({ type: 'ok', buffer }))
  once('save', (buffer) => resolve({ type: 'save', buffer }))
  once('cancel', () => resolve({ type: 'cancel' }))
  once('onEndedCapture', () => resolve({ type: 'cancel' }))
  once('error', reject)
  try {
    await Promise.race([promise, tool.startCapture()])
    return await promise
  } finally {
    for (const end of ends) end()
    globalShortcut.unregister('Escape')
  }
}
