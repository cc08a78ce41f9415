/*
 * Names the general channels between a page and the host and gives types to what crosses them.
 * IPC_EVENT holds the names that travel, and three maps use them as keys: GeneralCalls for
 * requests with an answer, GeneralSends for one-way messages to the host, GeneralEvents for what
 * the host tells a page. HOST_CHANNELS in host-channels.ts takes in every value of IPC_EVENT, so a
 * new entry there opens a channel even before one of the maps gives it a type.
 */
import type { SubWindowInfo } from './window'

/**
 * Channels that a page of any window may use. Names that nothing answers stay listed: a call on
 * them fails in the page.
 */
export const IPC_EVENT = {
  GET_WINDOW_INFO: '@globalEvents/getWindowInfo',
  MINIMUM_WINDOW: 'minimum-window',
  MAXMUM_WINDOW: 'maxmum-window',
  UNMAXMUM_WINDOW: 'unmaxmum-window',
  CLOSE_WINDOW: 'close-window',
  FORCE_QUIT_APP: 'force-quit-app',
  TOGGLE_MAIN_WINDOW_SHOW: 'toggle-show',
  SET_MAIN_WINDOW_TOP: 'set-top-window',
  CANCEL_MAIN_WINDOW_TOP: 'cancle-top-window',
  FLICKER_TASK: 'flicker-task',
  GET_IS_ADMIN_MODE: 'getIsAdmin',
  GET_DEVICE_ID: 'getDeviceId',
  MESSAGE_NOTIFICATION: 'message-notification',
  MESSAGE_NOTIFICATION_CLICK: 'message-notification-click',
  SET_NOTIFY_DOT: 'set-notify-dot',
  UPDATE_HOT_KEY: 'UPDATE_HOT_KEY',
  CHECK_KEY_REGISTED: 'CHECK_KEY_REGISTED',
  OPEN_DEVTOOLS: 'OPEN_DEVTOOLS',
  GET_OS_ARCH: 'GET_OS_ARCH',
  GET_OS_INFO: 'GET_OS_INFO',
  MTR_KEY_DOWN: 'MTR_KEY_DOWN',
  MTR_KEY_UP: 'MTR_KEY_UP',
  CHECK_UPDATE: 'CHECK_UPDATE',
  CHECKING_UPDATE: 'CHECKING_UPDATE',
  CHECK_UPDATE_ERROR: 'CHECK_UPDATE_ERROR',
  DOWN_LOAD_UPDATE: 'DOWN_LOAD_UPDATE',
  UPDATE_AVAILABLE: 'UPDATE_AVAILABLE',
  UPDATE_NOT_AVAILABLE: 'UPDATE_NOT_AVAILABLE',
  UPDATE_DOWN_LOADING: 'UPDATE_DOWN_LOADING',
  UPDATE_DOWN_LOADED: 'UPDATE_DOWN_LOADED',
  OPEN_BIND_PHONE_NUMBER: 'openBindPhoneNumber',
  OPEN_IMAGE_CROPPER: 'openImageCropper',
  OPEN_CREATE_CHANNEL_DIALOG: 'openCreateChannelDialog',
  FOCUS_CREATE_CHANNEL_DIALOG: 'focusCreateChannelDialog',
  WINDOW_MESSAGE_BROADCAST: 'WINDOW_MESSAGE_BROADCAST',
  SEND_WINDOW_BROADCAST_MESSAGE: 'SEND_WINDOW_BROADCAST_MESSAGE',
  CLOSE_ALL_SUBAPPS: 'CLOSE_ALL_SUBAPPS',
  SEND_ZVCLIENT_REPLY_MSG: 'SEND_ZVCLIENT_REPLY_MSG',
  SHOW_MAIN_WINDOW: 'SHOW_MAIN_WINDOW',
  SENTRY_CAPTURE_EXCEPTION: 'SENTRY_CAPTURE_EXCEPTION',
  UPDATE_USER_IDENTITY_IDS: 'UPDATE_USER_IDENTITY_IDS',
  DOWNLOAD_FILE: 'DOWNLOAD_FILE',
  SCREENSHOT: '@main/SCREENSHOT',
  CONFIRM_UPDATE: 'CONFIRM_UPDATE',
  OPEN_LOG_FOLDER: 'OPEN_LOG_FOLDER',
  OPEN_SDK_LOG_FOLDER: 'OPEN_SDK_LOG_FOLDER',
} as const

export interface OsInfo {
  osName: string
  deviceName: string
  release: string
  platform: string
  arch: string
  /**
   * Text, not a number: a comparison with the number 64 would never match.
   */
  cpuBit: '32' | '64'
}

export interface NoticeOptions {
  group?: string
  title: string
  body: string
  icon?: string
}

/**
 * The page's red-dot summary: 3 mentions, 2 messages that ask for notice, 1 only other unread
 * messages, 0 none.
 */
export interface NotifyDot {
  type: number
  count: number
}

/**
 * Only the ratio of width to height shapes the crop box: 300 by 100 makes it three times as wide
 * as high, just as 3 by 1 does.
 */
export interface CropperInput {
  /** The chosen picture as a data URL. */
  imageData: string
  /** Width and height give the proportions of the crop box. */
  width: number
  height: number
  imageType: string
}

export interface CropperOutput {
  /** The cropped picture as a data URL, empty when the user cancelled. */
  imageData: string
}

export interface CreatedChannel {
  firstChannelId: string
  secondChannelId: string
}

export type CaptureMethod = 1 | 2 | 3

export interface CaptureResult {
  type: 'ok' | 'save' | 'cancel' | 'noPermission' | 'isCapturing'
  /**
   * The payload comes with every type, so method can be read without a check. The type doesn't
   * narrow buffer: even after testing for 'ok', callers must check that it is there.
   */
  payload: { method: CaptureMethod; buffer?: Uint8Array }
}

/**
 * Keys are the channel names themselves, which works because IPC_EVENT is declared "as const";
 * with plain strings the compiler would reject them as keys. Parameters are what the page passes,
 * the return type is the content of the answer.
 */
export interface GeneralCalls {
  /**
   * Either a record or a bare text, so callers must tell them apart before reading fields.
   */
  [IPC_EVENT.GET_WINDOW_INFO]: () => SubWindowInfo | ''
  [IPC_EVENT.MINIMUM_WINDOW]: () => void
  [IPC_EVENT.MAXMUM_WINDOW]: () => void
  [IPC_EVENT.UNMAXMUM_WINDOW]: () => void
  [IPC_EVENT.CLOSE_WINDOW]: () => void
  [IPC_EVENT.FORCE_QUIT_APP]: () => void
  [IPC_EVENT.TOGGLE_MAIN_WINDOW_SHOW]: (show: boolean) => void
  [IPC_EVENT.SET_MAIN_WINDOW_TOP]: () => void
  [IPC_EVENT.CANCEL_MAIN_WINDOW_TOP]: () => void
  [IPC_EVENT.FLICKER_TASK]: (flicker: boolean) => void
  [IPC_EVENT.GET_IS_ADMIN_MODE]: () => boolean
  [IPC_EVENT.GET_DEVICE_ID]: () => string
  /**
   * A test for truth doesn't tell a click from a dismissal, as only false is falsy; compare with
   * 'click'.
   */
  [IPC_EVENT.MESSAGE_NOTIFICATION]: (notice: NoticeOptions) => 'click' | 'dismiss' | false
  [IPC_EVENT.MESSAGE_NOTIFICATION_CLICK]: () => void
  [IPC_EVENT.SET_NOTIFY_DOT]: (dot: NotifyDot) => void
  /**
   * The type promises nothing about the hot key, so whoever receives it has to check its form
   * before use.
   */
  [IPC_EVENT.UPDATE_HOT_KEY]: (hotKey: unknown) => void
  [IPC_EVENT.CHECK_KEY_REGISTED]: (hotKey: unknown) => boolean
  [IPC_EVENT.OPEN_DEVTOOLS]: () => void
  /**
   * The order counts: architecture first, then the bits, here as any text and not narrowed as in
   * OsInfo.
   */
  [IPC_EVENT.GET_OS_ARCH]: () => [arch: string, cpuBit: string]
  [IPC_EVENT.GET_OS_INFO]: () => OsInfo
  /**
   * The picture lies one level down, in payload.imageData.
   */
  [IPC_EVENT.OPEN_IMAGE_CROPPER]: (input: CropperInput) => { payload: CropperOutput }
  /**
   * The options may be left out as a whole or one by one. The answer can be null, so check it
   * before reading the two channel ids.
   */
  [IPC_EVENT.OPEN_CREATE_CHANNEL_DIALOG]: (options?: {
    needBindPhone?: boolean
    nickname?: string
  }) => CreatedChannel | null
  [IPC_EVENT.FOCUS_CREATE_CHANNEL_DIALOG]: () => void
  [IPC_EVENT.SHOW_MAIN_WINDOW]: () => void
  [IPC_EVENT.SENTRY_CAPTURE_EXCEPTION]: (error: unknown) => void
  [IPC_EVENT.UPDATE_USER_IDENTITY_IDS]: (list: { fid: number; idList: string[] }) => void
  [IPC_EVENT.DOWNLOAD_FILE]: (file: { url: string; autoOpen: boolean }) => void
  [IPC_EVENT.SCREENSHOT]: (options: { method?: CaptureMethod }) => CaptureResult
  [IPC_EVENT.CONFIRM_UPDATE]: () => void
  [IPC_EVENT.OPEN_LOG_FOLDER]: () => void
  [IPC_EVENT.OPEN_SDK_LOG_FOLDER]: () => void
}

/**
 * Unlike in GeneralCalls, the value of each key is the message's content itself, not a function;
 * undefined means that the name is all that is sent.
 */
export interface GeneralSends {
  [IPC_EVENT.CHECK_UPDATE]: undefined
  [IPC_EVENT.DOWN_LOAD_UPDATE]: undefined
}

/**
 * These events carry no content either: a page learns that a step of the update was reached, but
 * gets no version, progress or error text with it.
 */
export interface GeneralEvents {
  [IPC_EVENT.CHECKING_UPDATE]: undefined
  [IPC_EVENT.CHECK_UPDATE_ERROR]: undefined
  [IPC_EVENT.UPDATE_AVAILABLE]: undefined
  [IPC_EVENT.UPDATE_NOT_AVAILABLE]: undefined
  [IPC_EVENT.UPDATE_DOWN_LOADING]: undefined
}
