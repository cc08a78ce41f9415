import type { SignatureInput } from '#common/engines/sign'
import {
  type CaptureMethod,
  type CropperInput,
  IPC_EVENT,
  type NotifyDot,
} from '#common/ipc/general'
import { LOGS } from '#common/ipc/logs'
import { PAGE_NEEDS } from '#common/ipc/page-needs'
import { IPC_WINDOW_EVENT, type WindowSize } from '#common/ipc/window'
import { call } from '../host-link'
import { HotkeyProxy } from '../hotkeys/hotkey-proxy'
import { myIdentityGroups } from '../im/my-identity-groups'
import { storeLink } from '../store-link'
import { login } from './login'
import { messageNotification } from './notices'
import { tray } from './tray'
import { checkUpdate, updateListener } from './updates'

/** What every window's page can ask for. */
export const api = {
  ...login,
  minimumWindow: () => call(IPC_EVENT.MINIMUM_WINDOW),
  maxmumWindow: () => call(IPC_EVENT.MAXMUM_WINDOW),
  unmaxmumWindow: () => call(IPC_EVENT.UNMAXMUM_WINDOW),
  closeWindow: () => call(IPC_EVENT.CLOSE_WINDOW),
  resizeWindow: (size: WindowSize & { center?: boolean }) =>
    call(IPC_WINDOW_EVENT.RESIZE_WINDOW, size),
  renderReady: () => hostChannel.send(IPC_WINDOW_EVENT.RENDER_READY),

  showMainWindow: () => call(IPC_EVENT.SHOW_MAIN_WINDOW),
  toggleShow: (show: boolean) => call(IPC_EVENT.TOGGLE_MAIN_WINDOW_SHOW, show),
  setTopWindow: () => call(IPC_EVENT.SET_MAIN_WINDOW_TOP),
  cancleTopWindow: () => call(IPC_EVENT.CANCEL_MAIN_WINDOW_TOP),
  toggleTaskFlicker: (flicker: boolean) => call(IPC_EVENT.FLICKER_TASK, flicker),
  forceQuitApp: () => call(IPC_EVENT.FORCE_QUIT_APP),

  messageNotification,
  setNotifyDot: (dot: NotifyDot) => call(IPC_EVENT.SET_NOTIFY_DOT, dot),
  updateUserIdentityIdList(fid: number, idList: string[]) {
    myIdentityGroups.set(fid, idList)
    return call(IPC_EVENT.UPDATE_USER_IDENTITY_IDS, { fid, idList })
  },
  tray,

  isWin: () => hostChannel.environment.platform === 'windows',
  isMac: () => hostChannel.environment.platform === 'mac',
  isLinux: () => hostChannel.environment.platform === 'linux',
  isAdmin: () => call(IPC_EVENT.GET_IS_ADMIN_MODE),
  getDeviceId: () => call(IPC_EVENT.GET_DEVICE_ID),
  getOsArch: () => call(IPC_EVENT.GET_OS_ARCH),
  getOsInfo: () => call(IPC_EVENT.GET_OS_INFO),

  openImageCropper: (input: CropperInput) => call(IPC_EVENT.OPEN_IMAGE_CROPPER, input),
  openCreateChannelDialog: (options?: { needBindPhone?: boolean; nickname?: string }) =>
    call(IPC_EVENT.OPEN_CREATE_CHANNEL_DIALOG, options),
  focusCreateChannelDialog: () => call(IPC_EVENT.FOCUS_CREATE_CHANNEL_DIALOG),
  screenshot: (options: { method?: CaptureMethod } = {}) => call(IPC_EVENT.SCREENSHOT, options),
  clipboard: { copyText: (text: string) => call(PAGE_NEEDS.COPY_TEXT, text) },
  downloadFile: (url: string, autoOpen = false) => call(IPC_EVENT.DOWNLOAD_FILE, { url, autoOpen }),

  hotkeyProxy: new HotkeyProxy(),
  updateHotKey: (hotKey: unknown) => call(IPC_EVENT.UPDATE_HOT_KEY, hotKey),
  checkHotKeyRegisted: (hotKey: unknown) => call(IPC_EVENT.CHECK_KEY_REGISTED, hotKey),

  checkUpdate,
  updateListener,
  updateChannel: () => call(IPC_EVENT.CONFIRM_UPDATE),

  openDevTools: () => call(IPC_EVENT.OPEN_DEVTOOLS),
  openLogPath: () => call(IPC_EVENT.OPEN_LOG_FOLDER),
  sentryCaptureException: (error: unknown) => call(IPC_EVENT.SENTRY_CAPTURE_EXCEPTION, error),
  /** Returns at once. The host takes no lines before its start is complete; those are lost. */
  logToFile(text: unknown) {
    call(LOGS.LOG_TO_FILE, text).catch((error) => console.warn('logToFile', error))
  },

  generateAuth: (input: SignatureInput) => call(PAGE_NEEDS.GENERATE_AUTH, input),
  registerStoreForBridge: storeLink.register.bind(storeLink),
}

export type Api = typeof api
