import { MessageElement } from './message-element'
import { MessageType } from './message-type'

export class TextElement extends MessageElement {
  readonly type = MessageType.Text
  readonly content: { text: string }

  constructor(source?: { text?: string | undefined }) {
    super()
    this.content = { text: source?.text ?? '' }
  }

  setText(text: string) {
    this.content.text = text
  }

  override sendable() {
    return this.content.text !== ''
  }
}
