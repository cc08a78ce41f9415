import { MessageElement } from './message-element'
import { MessageType } from './message-type'

export interface FaceContent {
  index: number
  /** JSON text of the sticker. */
  data: string
}

export class FaceElement extends MessageElement {
  readonly type = MessageType.Face

  constructor(readonly content: FaceContent | undefined) {
    super()
  }

  override sendable() {
    return this.content !== undefined
  }
}
