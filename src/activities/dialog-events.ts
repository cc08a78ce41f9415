import type { Scene } from '../messages/team-battles'
import type {} from '../services/dialog-bus/events'

export interface TeamPlayRequest {
  scene: (typeof Scene)[keyof typeof Scene]
  /** Of the team-up that stands already. */
  currOwnerUid?: string | number
  schemeId?: string | number
}

declare module '../services/dialog-bus/events' {
  interface InteractEvents {
    CLICK_PUBLISH_LOTTERY: 'DIALOG_PUBLISH_LOTTERY'
    CLICK_LOTTERY_HISTORY: 'DIALOG_LOTTERY_HISTORY'
    CLICK_IFRAME_POP: { url: string; title?: string }
    DRIVE_BLACK_POP: TeamPlayRequest
    TASK_HOT_POP: { dialogName: 'DIALOG_TASK_HOT' }
    GUILD_AUCTION_POP: 'DIALOG_GUILD_AUCTION'

    SHOW_TODO_MODAL: { sequence: number }
    CLOSE_TODO_MODAL: undefined
    SHOW_TODO_DETAIL: { todoId?: number }
    /** The user has seen a to-do, or confirmed it. */
    UPDATE_ENTRY_STATUS: {
      type: 'RIGHT_TEXT_CHANGE' | 'NUM_AND_VISIBLE'
      data: { todoId: number; todoFinishNum?: number }
    }
  }
}
