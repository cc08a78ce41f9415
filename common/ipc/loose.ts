import type { InputEvent } from '../engines/input'
import type { AuthSignature, SignatureInput } from '../engines/sign'

/** Channels that stand outside the groups. */
export const LOOSE = {
  GENERATE_AUTH: 'auth:generateAuth',
  LOG_TO_FILE: 'log_to_file_from_render',
  HOT_KEY_PROXY: 'hot_key_proxy',
  RTC_EVENT_BUS: 'RTC_EVENT_BUS',
  UPDATE_FOUND: 'updateAvailable',
  UPDATE_NOT_FOUND: 'updateNotAvailable',
  UPDATE_PROGRESS: 'downloadProgress',
  UPDATE_DOWNLOADED: 'updateDownLoaded',
  UPDATE_FAILED: 'updateError',
  PICTURE_AS_DATA_URL: 'base-get-base64-by-url',
  PRINT_UPDATER_MESSAGE: 'printUpdaterMessage',
} as const

/** What the bridge needs of the system but can't do from its sandbox. */
export const BRIDGE = {
  COPY_TEXT: '@bridge/copyText',
  LOG: '@bridge/log',
} as const

/** A key or mouse event of the whole system. */
export interface ForwardedInput extends InputEvent {
  /** Where the main window was at that moment, in screen coordinates. */
  windowBounds: { x: number; y: number; width: number; height: number }
}

export interface LooseCalls {
  [LOOSE.GENERATE_AUTH]: (input: SignatureInput) => AuthSignature
  [LOOSE.LOG_TO_FILE]: (text: unknown) => void
  [BRIDGE.COPY_TEXT]: (text: string) => void
}

export interface LooseSends {
  [LOOSE.PICTURE_AS_DATA_URL]: Record<string, string>
  [BRIDGE.LOG]: { level: 'info' | 'error'; values: unknown[] }
}

export interface LooseEvents {
  [LOOSE.HOT_KEY_PROXY]: ForwardedInput
  [LOOSE.RTC_EVENT_BUS]: { eventName: string; payload: unknown }
  [LOOSE.UPDATE_FOUND]: { info: { version: string } }
  [LOOSE.UPDATE_NOT_FOUND]: Record<string, never>
  [LOOSE.UPDATE_PROGRESS]: { progress: { percent: number } }
  [LOOSE.UPDATE_DOWNLOADED]: unknown
  [LOOSE.UPDATE_FAILED]: { error: unknown }
  [LOOSE.PICTURE_AS_DATA_URL]: { url: string }
  [LOOSE.PRINT_UPDATER_MESSAGE]: unknown
}
