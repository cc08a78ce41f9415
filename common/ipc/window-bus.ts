import type { CreatedChannel, CropperOutput } from './general'
import type { TrayListEntry } from './tray'

export const WINDOW_BUS = {
  BroadcastMainExchangeChannel: '@broadcast/message/channel',
  BroadcastRendererExchangeChannel: '@broadcast/channel/renderer/exchange',
  GetWindowId: '@broadcast/message/getWindowId',
} as const

/** One message between the host and the page of one window. */
export interface BroadcastAction {
  type: string
  receiverId: number
  senderId: number
  /** Empty for a plain message; the same for a request and its answer. */
  invokeId: string
  isInvoke: boolean
  payload: unknown
}

/** What a page hands over: the host fills in the sender itself. */
export type OutgoingBroadcast = Omit<BroadcastAction, 'senderId'>

export type RouteAction =
  | { type: 'gotoChannel' | 'gotoChannelFromShare'; payload: { fid: number; sid: number } }
  | { type: 'openLogin'; payload: Record<string, never> }
  | { type: 'openSetting'; payload: { settingContentType: number } }

/** The message types of the bus with their payloads. */
export interface BusMessages {
  onRouteAction: RouteAction
  /** Asks the page to finish what must not be lost. */
  onBeforeQuit: Record<string, never>
  onLoginSuccess: Record<string, unknown>
  onLoginFail: { error: number; data: unknown }
  onBindPhoneSuccess: Record<string, never>
  onCancel: unknown
  onOutput: CropperOutput
  channelCreateSuccess: CreatedChannel
  onMessageUpdate: TrayListEntry[]
}

export interface WindowBusCalls {
  [WINDOW_BUS.BroadcastMainExchangeChannel]: (message: OutgoingBroadcast) => void
  [WINDOW_BUS.GetWindowId]: () => number
}

export interface WindowBusEvents {
  [WINDOW_BUS.BroadcastRendererExchangeChannel]: BroadcastAction
}
