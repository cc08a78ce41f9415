import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'
import { userLeft } from '../store/per-user'
import { createSliceHook } from '../store/slice-hook'

const initialState = {
  isMaximized: false,
  isTop: false,
  showMsgIframe: false,
  /** Whom the user wants to write to, until the page of private letters knows. */
  letterReceiver: '' as number | string,
  isSetting: false,
  /** Unread private letters. */
  unReadNum: 0,
  /** False while the window is hidden in the tray. */
  isAppVisible: false,
  isAppFocus: false,
  isMinimize: false,
  /** Shown and not minimised: the user may be looking. */
  isWindowActive: false,
  /** Active long enough that the user has seen what was written while he was away. */
  isWindowSeen: false,
  hotKeyTipsShow: false,
}

/** What the settings dialog opens with. */
export interface SettingRequest {
  isSetting?: boolean
  settingContentKey?: number | string
}

/** The main window's state. Its effects on the window itself stand in title-bar-effects.ts. */
export const titleBarSlice = createSlice({
  name: 'titleBar',
  initialState,
  reducers: {
    setIsMaximized(state, { payload = false }: PayloadAction<boolean | undefined>) {
      state.isMaximized = payload
      state.isMinimize = false
    },
    setIsMinimize(state, { payload }: PayloadAction<boolean>) {
      state.isMinimize = payload
    },
    setUnReadNum(state, { payload }: PayloadAction<number>) {
      state.unReadNum = payload
    },
    setAppVisible(state, { payload }: PayloadAction<boolean>) {
      state.isAppVisible = payload
    },
    setWindowActive(state, { payload }: PayloadAction<boolean>) {
      state.isWindowActive = payload
      state.isWindowSeen &&= payload
    },
    hasSeenWindow(state) {
      state.isWindowSeen = true
    },
    setWindowFocused(state, { payload }: PayloadAction<boolean>) {
      state.isAppFocus = payload
    },
    toggleMaximized(state) {
      state.isMaximized = !state.isMaximized
    },
    toggleTop(state, { payload }: PayloadAction<boolean>) {
      state.isTop = payload
    },
    toggleSetting(state, { payload }: PayloadAction<SettingRequest | undefined>) {
      state.isSetting = payload ? Boolean(payload.isSetting) : !state.isSetting
    },
    /** @offered */
    showMsgIframe(state) {
      state.showMsgIframe = true
    },
    writeLetterTo(state, { payload }: PayloadAction<number | string>) {
      state.letterReceiver = payload
      state.showMsgIframe = true
    },
    hasToldReceiver(state) {
      state.letterReceiver = ''
    },
    toggleMsgIframe(state) {
      state.showMsgIframe = !state.showMsgIframe
    },
    closeMsgIframe(state) {
      state.showMsgIframe = false
    },
    updateHotKeyTipsShow(state, { payload }: PayloadAction<boolean>) {
      state.hotKeyTipsShow = payload
    },
  },
  extraReducers: (builder) =>
    builder.addCase(userLeft, (state) => {
      state.unReadNum = 0
      state.letterReceiver = ''
      state.showMsgIframe = false
      state.isSetting = false
    }),
})

export const selectIsAppIsInBackend = ({ common }: RootState) => !common.titleBar.isWindowActive
/** @offered */
export const selectIsMainWindowFocus = ({ common }: RootState) => common.titleBar.isAppFocus

export const useTitleBarState = createSliceHook((state) => state.common.titleBar)
