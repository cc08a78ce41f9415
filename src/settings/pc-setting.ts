import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { createSliceHook } from '../store/slice-hook'

const initialState = {
  ready_status: 'ready',
  /** Alerts for new messages. */
  message_notify: true,
  taskbar_blinking: true,
  /** System notices for new messages. */
  system_notify: false,
  /** Key names of the screenshot tool's combination. */
  screenshot_keys: ['alt', 'a'],
  /** Closing the main window hides it in the tray instead of quitting. */
  minimize: true,
}

type PcSetting = typeof initialState

/** What the user sets for the whole application. */
export const pcSettingSlice = createSlice({
  name: 'pcSetting',
  initialState,
  reducers: {
    updatePcSettings(state, { payload }: PayloadAction<Partial<PcSetting>>) {
      Object.assign(state, payload)
    },
    updateShortcutKeySettings(
      state,
      { payload }: PayloadAction<Pick<PcSetting, 'screenshot_keys'>>,
    ) {
      state.screenshot_keys = payload.screenshot_keys
    },
    updateMinimizeSettings(state, { payload }: PayloadAction<Pick<PcSetting, 'minimize'>>) {
      state.minimize = payload.minimize
    },
  },
})

export const usePcSettingStore = createSliceHook((state) => state.user.pcSetting)
