import { EventEmitter } from 'node:events'
import type { ScreenshotEvents, ScreenshotTool } from '#common/engines/screenshots'
import { drawEmblem } from '../platform/emblem'

let capturing: Screenshots | undefined

/** Shows no selection: a capture runs until `endCapture`, or until `finishCapture` decides it. */
export class Screenshots extends EventEmitter<ScreenshotEvents> implements ScreenshotTool {
  startCapture(): void {
    capturing = this
    this.emit('onStartedCapture')
  }

  endCapture(): void {
    if (capturing === this) finishCapture('cancel')
  }
}

/** Acts as the person in front of the running capture. */
export function finishCapture(
  outcome: 'ok' | 'save' | 'cancel',
  picture: Uint8Array = drawEmblem('screenshot', 320, 200),
): void {
  if (!capturing) throw new Error('No capture is running')
  const tool = capturing
  capturing = undefined
  if (outcome === 'cancel') tool.emit('cancel')
  else tool.emit(outcome, picture)
  tool.emit('onEndedCapture')
}
