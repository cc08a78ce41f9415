import { ZVIMElemType } from '#common/engines/im-records'
import { TYPES } from '#common/im/types'

/** The kinds of message elements. */
export const MessageType = {
  Text: TYPES.MSG_TEXT,
  Image: TYPES.MSG_IMAGE,
  Video: TYPES.MSG_VIDEO,
  Sound: TYPES.MSG_SOUND,
  Audio: TYPES.MSG_AUDIO,
  File: TYPES.MSG_FILE,
  Face: TYPES.MSG_FACE,
  GroupTip: TYPES.MSG_GRP_TIP,
  GroupSystemNotice: TYPES.MSG_GRP_SYS_NOTICE,
  Custom: TYPES.MSG_CUSTOM,
  ZvCustom: 'ZVCustomElem',
  Merger: TYPES.MSG_MERGER,
  Location: TYPES.MSG_LOCATION,
} as const

export type MessageType = (typeof MessageType)[keyof typeof MessageType]

/** What the IM engine calls each kind. */
export const MessageType2ZIVM = {
  [MessageType.Text]: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT,
  [MessageType.Custom]: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM,
  [MessageType.Image]: ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE,
  [MessageType.Sound]: ZVIMElemType.ZVIM_ELEM_TYPE_SOUND,
  [MessageType.Video]: ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO,
  [MessageType.File]: ZVIMElemType.ZVIM_ELEM_TYPE_FILE,
  [MessageType.Face]: ZVIMElemType.ZVIM_ELEM_TYPE_FACE,
  [MessageType.GroupTip]: ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_TIPS,
  [MessageType.GroupSystemNotice]: ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_SYS_NOTICE,
} as const
