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
