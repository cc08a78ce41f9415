export const TRAY_IPC_EVENTS = {
  PUSH_TRAY_NOTIFY: '@tray/push-tray-notify',
  GET_MESSAGE_LIST: '@tray/get-message-list',
  ON_MESSAGE_UPDATE: '@tray/on-message-update',
  OPEN_CHANNEL: '@tray/open-channel',
  CLEAR_ALL_MESSAGE: '@tray/clear-all-message',
  OPEN_SETTING: '@tray/open-setting',
  REMOVE_MSG: '@tray/remove-msg',
  TOGGLE_TRAY_FLICKER: '@tray/toggle-tray-flicker',
  TOGGLE_ENABLE_QUIT_WHEN_CLOSE: '@tray/toggle-enable-quit-when-close',
  GET_CONFIG: '@tray/get-config',
  ON_TRAY_ICON_CLICK: '@tray/on-tray-icon-click',
} as const

export interface TrayNotice {
  fid: string
  sid: string
  seqId: string
  text: string
  /** 0 plain, 1 the user is mentioned, 2 everybody is, 3 an identity group of the user is. */
  type: 0 | 1 | 2 | 3
  atSubjectName: string
  /** How many messages came with it, itself among them; one where this is absent. */
  count?: number
  firstChannelBaseInfo?: ChannelBaseInfo
  secondChannelBaseInfo?: ChannelBaseInfo
}

export interface ChannelBaseInfo {
  headUrl: string
  channelName: string
}

export interface TrayListEntry extends TrayNotice {
  typeDesc: string
  /** Milliseconds since 1970. */
  receiveTime: number
  unreadTotal: number
}

export interface TrayCalls {
  [TRAY_IPC_EVENTS.PUSH_TRAY_NOTIFY]: (notice: TrayNotice) => void
  [TRAY_IPC_EVENTS.GET_MESSAGE_LIST]: () => TrayListEntry[]
  [TRAY_IPC_EVENTS.OPEN_CHANNEL]: (channel: { fid: number; sid: number }) => void
  [TRAY_IPC_EVENTS.CLEAR_ALL_MESSAGE]: () => void
  [TRAY_IPC_EVENTS.OPEN_SETTING]: (page?: number) => void
  [TRAY_IPC_EVENTS.REMOVE_MSG]: (fid: string, sid?: string) => void
  [TRAY_IPC_EVENTS.TOGGLE_TRAY_FLICKER]: (enable: boolean) => void
  [TRAY_IPC_EVENTS.TOGGLE_ENABLE_QUIT_WHEN_CLOSE]: (enable: boolean) => void
  [TRAY_IPC_EVENTS.GET_CONFIG]: () => { enableTrayFlicker: boolean }
}

export interface TrayEvents {
  [TRAY_IPC_EVENTS.ON_TRAY_ICON_CLICK]: { type: 'showChannel' }
}
