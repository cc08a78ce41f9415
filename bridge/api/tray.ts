import { TRAY_IPC_EVENTS, type TrayNotice } from '#common/ipc/tray'
import { call } from '../host-link'

export const tray = {
  pushTrayNotify: (notice: TrayNotice) => call(TRAY_IPC_EVENTS.PUSH_TRAY_NOTIFY, notice),
  getMessageList: () => call(TRAY_IPC_EVENTS.GET_MESSAGE_LIST),
  openChannel: (channel: { fid: number; sid: number }) =>
    call(TRAY_IPC_EVENTS.OPEN_CHANNEL, channel),
  openSetting: (page?: number) => call(TRAY_IPC_EVENTS.OPEN_SETTING, page),
  removeMsg: (fid: string, sid?: string) => call(TRAY_IPC_EVENTS.REMOVE_MSG, fid, sid),
  clearAllMessage: () => call(TRAY_IPC_EVENTS.CLEAR_ALL_MESSAGE),
  toggleTrayFlicker: (isFlicker: boolean) => call(TRAY_IPC_EVENTS.TOGGLE_TRAY_FLICKER, isFlicker),
  toggleEnableQuitWhenClose: (enableQuitWhenClose: boolean) =>
    call(TRAY_IPC_EVENTS.TOGGLE_ENABLE_QUIT_WHEN_CLOSE, enableQuitWhenClose),
  getConfig: () => call(TRAY_IPC_EVENTS.GET_CONFIG),
}
