/** Kinds of the cards that messages show for links. */
export const CardBizType = {
  roomCard: 10001,
  videoCard: 10002,
  postCard: 10003,
  topicCard: 10004,
  firstChannelCard: 10005,
  secondChannelCard: 10006,
  gameCard: 10007,
  /** Any other web page. */
  commonCard: 10008,
  innerCard: 10009,
} as const

export type CardBizType = (typeof CardBizType)[keyof typeof CardBizType]
