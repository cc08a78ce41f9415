export const LotteryStatus = { inReview: 1, rejected: 2, running: 3, drawn: 4 } as const

export type LotteryStatus = (typeof LotteryStatus)[keyof typeof LotteryStatus]
