import { EventEmitter } from 'node:events'
import { desktopCapturer, screen } from 'electron'
import type { ScreenshotEvents, ScreenshotTool } from '#common/engines/screenshots'
import { drawEmblem } from '../platform/emblem'

let capturing: Screenshots | undefined

/**
 * Shows no selection: where somebody looks at a screen, it takes all of it at once. Elsewhere, and
 * under test, a capture runs until `endCapture`, or until `finishCapture` decides it.
 */
export class Screenshots extends EventEmitter<ScreenshotEvents> implements ScreenshotTool {
  startCapture(): void {
    capturing = this
    this.emit('onStartedCapture')
    if (hasSpectator()) this.#takeScreen()
  }

  endCapture(): void {
    if (capturing === this) finishCapture('cancel')
  }

  async #takeScreen(): Promise<void> {
    const picture = await pictureScreen().catch(() => undefined)
    if (capturing !== this) return
    if (picture) finishCapture('ok', picture)
    else finishCapture('error')
  }
}

const hasSpectator = () =>
  !process.env.ZV_SHELL_CONTROL && (process.platform !== 'linux' || Boolean(process.env.DISPLAY))

async function pictureScreen(): Promise<Uint8Array | undefined> {
  const { size, scaleFactor } = screen.getPrimaryDisplay()
  const thumbnailSize = { width: size.width * scaleFactor, height: size.height * scaleFactor }
  const [source] = await desktopCapturer.getSources({ types: ['screen'], thumbnailSize })
  return source?.thumbnail.isEmpty() ? undefined : source?.thumbnail.toPNG()
}

/** Acts as the person in front of the running capture. */
export function finishCapture(
  outcome: 'ok' | 'save' | 'cancel' | 'error',
  picture: Uint8Array = drawEmblem('screenshot', 320, 200),
): void {
  if (!capturing) throw new Error('No capture is running')
  const tool = capturing
  capturing = undefined
  // A tool that fails says nothing of an end.
  if (outcome === 'error') return void tool.emit('error', new Error('The screen has no picture'))
  if (outcome === 'cancel') tool.emit('cancel')
  else tool.emit(outcome, picture)
  tool.emit('onEndedCapture')
}
