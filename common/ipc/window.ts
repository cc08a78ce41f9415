/** What a window's page knows of its window from the start. */
export interface SubWindowInfo {
  name: string
  initialParams: Record<string, unknown>
  /** Whether the page drops its content while the window is hidden. */
  isUnmountOnHide: boolean
}

export type WindowName =
  'mainWindow' | 'loginBox' | 'image-cropper' | 'createChannel' | 'messageBox'

export const IPC_WINDOW_EVENT = {
  RESIZE_WINDOW: 'RESIZE_WINDOW',
  RENDER_READY: '@allWindow/RENDER_READY',
} as const

/** Somebody has pressed a key or button in the window, maybe in a frame. No page can say so itself. */
export const PRESSED = '@allWindow/PRESSED'

export const IPC_BASE_WINDOW = {
  OnShown: '@baseWindow/onShown',
  OnCloseOrHide: '@baseWindow/onCloseOrHide',
  ContainerReady: '@baseWindow/containerReady',
} as const

export const MESSAGE_BOX = { RESIZE: 'MessageBox:resizeWindow' } as const

/** Changes of the main window's state. */
export const MAIN_WINDOW_EVENT = {
  MAXIMISED: 'event::mainWindow:max',
  UNMAXIMISED: 'event::mainWindow:unmax',
  MINIMISED: 'event::mainWindow:minimize',
  FOCUSED: 'event::mainWindow:focus',
  BLURRED: 'event::mainWindow:blur',
  HIDDEN: 'event::mainWindow:hide',
  SHOWN: 'event::mainWindow:show',
  RESTORED_BY_USER: 'event::mainWindow:restoreByClick',
  /** Sent to a page that has just been loaded: it knows nothing of earlier changes. */
  STATE: 'event::mainWindow:state',
} as const

export interface MainWindowState {
  isVisible: boolean
  isMinimised: boolean
  /** Also while it is minimised, if it will be maximised again afterwards. */
  isMaximised: boolean
  isFocused: boolean
  isOnTop: boolean
}

export interface WindowSize {
  width?: number
  height?: number
}

export interface WindowCalls {
  [IPC_WINDOW_EVENT.RESIZE_WINDOW]: (size: WindowSize & { center?: boolean }) => void
  [MESSAGE_BOX.RESIZE]: (size: WindowSize) => void
}

export interface WindowSends {
  [IPC_WINDOW_EVENT.RENDER_READY]: undefined
  [IPC_BASE_WINDOW.ContainerReady]: undefined
}

/** Each is sent with the data true. */
export type MainWindowChange = Exclude<
  (typeof MAIN_WINDOW_EVENT)[keyof typeof MAIN_WINDOW_EVENT],
  typeof MAIN_WINDOW_EVENT.STATE
>

export type WindowEvents = {
  [IPC_BASE_WINDOW.OnShown]: Record<string, unknown>
  [IPC_BASE_WINDOW.OnCloseOrHide]: boolean
  [MAIN_WINDOW_EVENT.STATE]: MainWindowState
} & Record<MainWindowChange, true>
