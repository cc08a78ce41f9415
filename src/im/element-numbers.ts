/** Numbers of the IM service's message elements, by the service's own type names. */
export const MSG_TYPE = {
  TIM: 0,
  TIMTextElem: 1,
  TIMCustomElem: 2,
  TIMImageElem: 3,
  TIMSoundElem: 4,
  TIMVideoFileElem: 5,
  TIMFileElem: 6,
  TIMLocationElem: 7,
  TIMFaceElem: 8,
  TIMGroupTipElem: 9,
  TIMRelayElem: 10,
  TIMGroupSystemNoticeElem: 9999,
  /** A text that mentions users; the service itself has no such element. */
  CustomTextAtElem: 10001,
} as const

export type MSG_TYPE = (typeof MSG_TYPE)[keyof typeof MSG_TYPE]

/** What a sent message declares in its custom data, so that readers know what it may join. */
export const LOCAL_MSG_MERGE_TYPE = {
  TEXT: 1,
  FACE: 2,
  IMG_OR_VIDEO: 3,
  /** A link to a sub-channel. */
  HASH_LINK: 6,
} as const

/** A message of this merge type never joins another. */
export const NO_MERGE_MSG_TYPE = '99'
