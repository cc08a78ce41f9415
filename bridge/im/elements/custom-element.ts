import { MessageElement } from './message-element'
import { MessageType } from './message-type'

export interface CustomContent {
  data: string
  description: string
  extension: string
}

export class CustomElement extends MessageElement {
  readonly type = MessageType.Custom
  readonly content: CustomContent
  readonly msgType: string | undefined

  constructor(source: Partial<CustomContent> & { msgType?: string | undefined }) {
    super()
    const { data = '', description = '', extension = '', msgType } = source
    this.content = { data, description, extension }
    this.msgType = msgType
  }

  setData(data: string) {
    this.content.data = data
  }

  /** @offered */
  setDescription(description: string) {
    this.content.description = description
  }

  /** @offered */
  setExtension(extension: string) {
    this.content.extension = extension
  }

  override sendable() {
    return Object.values(this.content).some((text) => text !== '')
  }
}
