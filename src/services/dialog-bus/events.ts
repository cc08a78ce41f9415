import type { CHANNEL_MENU_ACTION, GROUP_MENU_ACTION } from './event-names'

type ChannelId = string | number

/** What each event carries. */
export interface InteractEvents {
  CLICK_CHANNEL_MENU: keyof typeof CHANNEL_MENU_ACTION | 'EDIT_GROUP_NAME'
  CLICK_GROUP_MENU:
    | keyof typeof GROUP_MENU_ACTION
    | 'DIALOG_ADD_SUB_CHANNEL_USER'
    | {
        type: 'DIALOG_SET_SUB_CHANNEL'
        subChannelID: ChannelId
        extFirstChannelId: ChannelId
        tab?: string
      }
  SHOW_DIALOG:
    | 'DIALOG_ADD_USER'
    | 'DIALOG_ADD_USER_BY_TYPE'
    | 'DIALOG_POST_SUB_CHANNEL_SETTINGS'
    | SelectSubChannels
    | { subType: 'DIALOG_CONTENT_SOURCE' | 'DIALOG_CAN_LOOK'; params: unknown }
    | { type: 'showLeftAsideMouseRightMenu'; event: Pick<MouseEvent, 'clientX' | 'clientY'> }
  CLICK_CREATE_IDENTITY_GROUP: 'CREATE_IDENTITY_GROUP_NORMAL' | 'CREATE_IDENTITY_GROUP_FANS'
  CLICK_PUBLISH_LOTTERY: 'DIALOG_PUBLISH_LOTTERY'
  CLICK_LOTTERY_HISTORY: 'DIALOG_LOTTERY_HISTORY'
  CLICK_EXIST_CHANNEL: undefined
  CLICK_IFRAME_POP: { url: string; title?: string }
  DRIVE_BLACK_POP: { scene: number }
  TASK_HOT_POP: { dialogName: 'DIALOG_TASK_HOT' }
  GUILD_AUCTION_POP: 'DIALOG_GUILD_AUCTION'

  DESTORY_ALL: undefined

  SHOW_DECLARE: object
  CLOSE_DECLARE: undefined
  SHOW_OPRATION: object
  CLOSE_OPRATION: undefined
  SHOW_EMOJI_FLOAT_PANEL: object
  CLOSE_EMOJI_FLOAT_PANEL: undefined
  /** The notice that the user joined a first-level channel (inside 1) or left it. */
  CLOSE_BY_CHANNEL_JOINED: { firstChannelId: ChannelId; inside: number }
  SHOW_REPORT: { message: object }
  CLOSE_REPORT: undefined

  SHOW_TODO_MODAL: object
  CLOSE_TODO_MODAL: undefined
  SHOW_TODO_DETAIL: { todoId?: number }
  UPDATE_ENTRY_STATUS: { type: 'RIGHT_TEXT_CHANGE' | 'NUM_AND_VISIBLE'; data: unknown }

  /** The settings of a sub-channel are done with. */
  SUB_CHANNEL_MANAGE: undefined
  SUBSCRIBE_DIALOG: undefined
  /** The members of an identity group, or the administrators of a sub-channel, changed. */
  DIALOG_ADDUSER_CHANGE: undefined
  DIALOG_SELECT_SUBCHANNEL_CHANGE: undefined
}

type SelectSubChannels = { dialogName: 'DIALOG_SELECT_SUBCHANNEL'; dialogTitle: string } & (
  | { type: 'view'; viewedSecondChannelIdList: ChannelId[] }
  | { type: 'voice'; voicedSecondChannelIdList: ChannelId[] }
)

export type InteractEvent = {
  [Type in keyof InteractEvents]: { type: Type; data: InteractEvents[Type] }
}[keyof InteractEvents]
