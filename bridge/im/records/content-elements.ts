import { AudioElement } from '../elements/audio-element'
import { CustomElement } from '../elements/custom-element'
import { FaceElement } from '../elements/face-element'
import { FileElement } from '../elements/file-element'
import { GroupSystemNoticeElement } from '../elements/group-system-notice-element'
import { GroupTipElement } from '../elements/group-tip-element'
import { ImageElement } from '../elements/image-element'
import type { MessageElement } from '../elements/message-element'
import { MessageType } from '../elements/message-type'
import { TextElement } from '../elements/text-element'
import { VideoElement } from '../elements/video-element'

/** An element as plain data. */
export interface ElementRecord {
  type: MessageType
  content: object | string
}

type ElementClass = new (content: never) => MessageElement

const CLASSES: Partial<Record<MessageType, ElementClass>> = {
  [MessageType.Text]: TextElement,
  [MessageType.Image]: ImageElement,
  [MessageType.Video]: VideoElement,
  [MessageType.Custom]: CustomElement,
  [MessageType.Face]: FaceElement,
  [MessageType.GroupSystemNotice]: GroupSystemNoticeElement,
  [MessageType.Sound]: AudioElement,
  [MessageType.File]: FileElement,
  [MessageType.GroupTip]: GroupTipElement,
}

/** Nothing for a kind that messages can't hold. */
export function fromElementRecord({ type, content }: ElementRecord): MessageElement | undefined {
  const Element = CLASSES[type]
  const source = typeof content === 'string' ? { text: content } : content
  return Element && new Element(source as never)
}
