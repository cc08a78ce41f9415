import type {} from '../services/dialog-bus/events'

/** Items of a first-level channel's menu. */
export type ChannelMenuAction =
  | 'CHANNEL_MANAGE'
  | 'CREATE_GROUP'
  | 'CREATE_SUBCHANNEL'
  | 'EXIT_CHANNEL'
  | 'REMOVE_CHANNEL'
  | 'SET_ALL_MSG_READ'
  | 'SET_MY_PROFILE'
  | 'SET_SETTING_SOUND'
  | 'SET_CHANNEL_NOTIFY'

declare module '../services/dialog-bus/events' {
  interface InteractEvents {
    CLICK_CHANNEL_MENU: ChannelMenuAction
    CLICK_EXIST_CHANNEL: undefined
    /** The notice that the user joined a first-level channel (inside 1) or left it. */
    CLOSE_BY_CHANNEL_JOINED: { firstChannelId: number; inside: number }
  }
}
