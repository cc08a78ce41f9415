import { MessageElement } from './message-element'
import { MessageType } from './message-type'

export interface GroupSystemNoticeContent {
  operationType: number
  operatorID: string
  /** JSON text of the notice. */
  userDefinedField: string
}

export class GroupSystemNoticeElement extends MessageElement {
  readonly type = MessageType.GroupSystemNotice
  readonly content: GroupSystemNoticeContent

  constructor({ operationType, operatorID, userDefinedField }: GroupSystemNoticeContent) {
    super()
    this.content = { operationType, operatorID, userDefinedField }
  }
}
