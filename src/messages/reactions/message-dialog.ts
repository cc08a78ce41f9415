import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import type { Lottery } from '../lotteries/lottery'

/** What the dialog shows of a message, by the names of its tabs. */
export const EmojiModalTab = {
  CHECK_DECLARE: '查看表态',
  CHECK_LOTTERY: '查看抽奖',
  LOTTERY_WINNER_LIST: '中奖名单',
} as const

export type EmojiModalTab = (typeof EmojiModalTab)[keyof typeof EmojiModalTab]

export interface MessageDialogRequest {
  /** Empty where the message isn't at hand. */
  ID: string
  msgSeq: number
  firstChannelId: number
  secondChannelId: number
  /** What the message announces. */
  lottery?: Lottery | undefined
  /** The reactions without it. */
  entryType?: EmojiModalTab
}

export interface MessageTabProps {
  request: MessageDialogRequest
  close: () => void
}

/** Opens the dialog, or turns it to another tab. */
export const showMessageDialog = (request: MessageDialogRequest) =>
  getSingleInstance(InteractServices).emit('SHOW_DECLARE', request)
