import { type NativeElement, ZVIMElemType } from '#common/engines/im-records'
import { toText } from '#common/im/utf8'
import { CustomElement } from '../elements/custom-element'
import { FaceElement } from '../elements/face-element'
import {
  type GroupSystemNoticeContent,
  GroupSystemNoticeElement,
} from '../elements/group-system-notice-element'
import { ImageElement } from '../elements/image-element'
import type { MessageElement } from '../elements/message-element'
import { TextElement } from '../elements/text-element'
import { VideoElement } from '../elements/video-element'
import { decimalText } from '../engine-values'

export type ReceivedElement =
  | NativeElement
  | (GroupSystemNoticeContent & {
      elemType: typeof ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_SYS_NOTICE
    })

/** Nothing for the kinds that pages don't show. */
export function fromNativeElement(element: ReceivedElement): MessageElement | undefined {
  switch (element.elemType) {
    case ZVIMElemType.ZVIM_ELEM_TYPE_TEXT:
      return new TextElement(element)
    case ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE: {
      if (!element.imageList) return undefined
      // Every reduced size tells the bytes of the whole picture.
      const size = decimalText(element.imageList[0]?.size)
      return new ImageElement({
        imageInfoArray: element.imageList.map((image) => ({ ...image, size })),
      })
    }
    case ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO:
      return new VideoElement({
        ...element,
        duration: decimalText(element.duration),
        snapshotSize: decimalText(element.snapshotSize),
        videoSize: decimalText(element.videoSize),
      })
    case ZVIMElemType.ZVIM_ELEM_TYPE_FACE:
      return new FaceElement({ index: element.index, data: toText(element.data) })
    case ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM:
      return new CustomElement({
        description: element.desc,
        msgType: element.msgType,
        data: toText(element.data),
        extension: toText(element.extension),
      })
    case ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_SYS_NOTICE:
      return new GroupSystemNoticeElement(element)
  }
}
