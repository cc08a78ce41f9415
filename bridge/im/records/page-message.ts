import { TYPES } from '#common/im/types'
import type { CustomElement } from '../elements/custom-element'
import type { FaceElement } from '../elements/face-element'
import type { GroupSystemNoticeElement } from '../elements/group-system-notice-element'
import type { ImageElement } from '../elements/image-element'
import { MessageElement } from '../elements/message-element'
import type { MessageType } from '../elements/message-type'
import type { TextElement } from '../elements/text-element'
import type { VideoElement } from '../elements/video-element'
import { nextClientSequence } from './client-sequence'

type Content<Element extends MessageElement> = Partial<
  Omit<NonNullable<Element['content']>, 'file'>
>

/** The content of the first element. `type` tells which of the fields there are. */
export type MessagePayload = Content<TextElement> &
  Content<ImageElement> &
  Content<VideoElement> &
  Content<FaceElement> &
  Content<CustomElement> &
  Content<GroupSystemNoticeElement> & { file?: unknown; atUserList?: string[] }

/** A mention: of everybody, or of one user. */
export type GroupAtInfo = { groupAtAllFlag: 1 } | { groupAtAllFlag: 0; groupAtUserID: string }

/** What received and outgoing messages have in common. */
export abstract class PageMessage {
  abstract type: MessageType | undefined
  abstract payload: MessagePayload | undefined
  abstract conversationType: string
  abstract nick: string
  abstract avatar: string
  abstract nameCard: string
  abstract atUserList: string[]
  abstract sequence: number | undefined
  abstract clientSequence: number
  abstract isRead: boolean
  abstract _elements: MessageElement[]
  abstract _groupAtInfoList: GroupAtInfo[]
  abstract _relayFlag: boolean

  get elements() {
    return this._elements
  }

  /** @offered */
  getElements() {
    return this._elements
  }

  /** @offered */
  getGroupAtInfoList() {
    return this._groupAtInfoList
  }

  isElement(value: unknown): value is MessageElement {
    return value instanceof MessageElement
  }

  /** @offered */
  setIsRead(isRead: boolean) {
    this.isRead = isRead
  }

  /** @offered */
  setRelayFlag(flag: boolean) {
    this._relayFlag = flag
  }

  /** @offered */
  getRelayFlag() {
    return this._relayFlag
  }

  setNickAndAvatar({ nick, avatar }: { nick?: unknown; avatar?: unknown }) {
    if (typeof nick === 'string') this.nick = nick
    if (typeof avatar === 'string') this.avatar = avatar
  }

  setNameCard(nameCard: unknown) {
    if (typeof nameCard === 'string') this.nameCard = nameCard
  }

  /** Numbers a message that has no place in its conversation yet. */
  reInitialize(userID: string) {
    if (!userID) return
    if (this.clientSequence === 0) this.clientSequence = nextClientSequence(userID)
    if (this.sequence === 0 && this.conversationType === TYPES.CONV_C2C) {
      this.sequence = this.clientSequence
    }
  }

  /** The payload shares the element's lists, so that it shows what an upload fills in later. */
  protected showFirstElement() {
    const [first] = this._elements
    if (!first) return
    this.payload = { ...first.content, atUserList: this.atUserList }
    this.type = first.type
  }
}
