import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'

/** What the dialog shows of a message, by the names of its tabs. */
export const EmojiModalTab = {
  CHECK_DECLARE: '查看表态',
} as const

export type EmojiModalTab = (typeof EmojiModalTab)[keyof typeof EmojiModalTab]

export interface MessageDialogRequest {
  ID: string
  msgSeq: number
  firstChannelId: number
  secondChannelId: number
  /** The reactions without it. */
  entryType?: EmojiModalTab
}

/** Opens the dialog, or turns it to another tab. */
export const showMessageDialog = (request: MessageDialogRequest) =>
  getSingleInstance(InteractServices).emit('SHOW_DECLARE', request)
