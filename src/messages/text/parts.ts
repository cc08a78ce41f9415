/** One piece of a message's text as it is drawn. */
export type TextPayloadPart =
  | { type: 'text'; value: string }
  | { type: 'br' }
  /** `value` is the picture's address, `key` the code that stands in the text. */
  | { type: 'emoji'; value: string; key: string }
  | SubChannelAnchor
  | { type: '@'; value: string; uHashId: string }
  | { type: 'link'; value: string; link: string }
  /** A character reference as it was written. */
  | { type: 'html'; value: string }

export interface SubChannelAnchor {
  type: '#'
  value: string
  /** The sub-channel's id. */
  key: string
  link: string
  /** A live room opens outside the client. */
  target: '_self' | '_blank'
}

/** A sub-channel that the text names with "#". */
export interface AnchorEntry {
  firstChannelId: string
  secondChannelId: string
  name: string
  /** The sub-channel's type. Without one the anchor is no link. */
  type: string
}

export interface MentionEntry {
  /** 1 a person, 2 everybody, 3 an identity group. */
  atType: 1 | 2 | 3
  /** Which "@" of the text begins the mention, counted from 1. */
  atIndex: number
  hashUid: string
  nickname: string
  channelNickname: string
  /** Of an identity group. */
  identityId?: string
}

/**
 * What a message's custom data says of its text. A "#" or "@" means something only where it stands
 * here.
 */
export interface TextMarks {
  linkTargetTopic?: AnchorEntry[]
  atUserOrder?: MentionEntry[]
  /** Ids by shown name: mentions as older clients write them. */
  atUsers?: Record<string, string>
  /** 1: the text calls people by their names in the channel, where they have one. */
  atUserSource?: number
}
