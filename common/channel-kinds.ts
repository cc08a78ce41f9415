/** Kinds of a first-level channel. */
export const ChannelType = { up: 0, game: 1, hobby: 2, self: 3, diamond: 4 } as const

export type ChannelType = (typeof ChannelType)[keyof typeof ChannelType]

export const SubChannelType = {
  chat: 1,
  post: 2,
  voice: 3,
  live: 4,
  /** One live room. */
  subLive: 5,
  /** Chosen live rooms. */
  listLive: 6,
  /** The live rooms of one category. */
  listCate: 7,
} as const

export type SubChannelType = (typeof SubChannelType)[keyof typeof SubChannelType]

/** Kinds of a group of sub-channels. */
export const SubChannelGroupType = { unknown: 0, normal: 1, archive: 2 } as const

/** What a sub-channel is used for, beside its kind. */
export const SubChannelBizType = {
  normal: 1,
  defaultNormal: 2,
  defaultLive: 3,
  black: 4,
  diamond: 5,
  vebo: 6,
  anchorDynamic: 7,
  /** Posts of chosen topics and publishers. */
  diyPost: 8,
  audio: 12,
  subLive: 13,
} as const

export type SubChannelBizType = (typeof SubChannelBizType)[keyof typeof SubChannelBizType]

/** What is wrong with the visited channel. */
export const ChannelErrorType = { normal: 0, inExistence: 20007 } as const

export type ChannelErrorType = (typeof ChannelErrorType)[keyof typeof ChannelErrorType]

const isOneOf =
  (...kinds: SubChannelType[]) =>
  (kind?: number | null) =>
    kinds.some((one) => one === kind)

const { chat, post, voice, live, subLive, listLive, listCate } = SubChannelType

export const isChatType = isOneOf(chat)
export const isPostType = isOneOf(post)
export const isVoiceType = isOneOf(voice)
export const isLiveType = isOneOf(live, subLive, listLive, listCate)
export const isListLiveType = isOneOf(listLive, listCate)
