import { MessageElement } from './message-element'

/** An element whose file is uploaded before the message is sent. */
export abstract class UploadedElement extends MessageElement {
  /** How much of the upload is done, from 0 to 1. */
  percent = 0

  updatePercent(percent: number) {
    this.percent = Math.min(percent, 1)
  }
}
