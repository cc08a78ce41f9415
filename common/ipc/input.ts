import type { InputEvent } from '../engines/input'

export const INPUT = { HOT_KEY_PROXY: 'hot_key_proxy' } as const

/** A key or mouse event of the whole system. */
export interface ForwardedInput extends InputEvent {
  /** Where the main window was at that moment, in screen coordinates. */
  windowBounds: { x: number; y: number; width: number; height: number }
}

export interface InputEvents {
  [INPUT.HOT_KEY_PROXY]: ForwardedInput
}
