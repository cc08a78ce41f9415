export const EventType = {
  EVENT_KEY_PRESSED: 4,
  EVENT_KEY_RELEASED: 5,
  EVENT_MOUSE_CLICKED: 6,
  EVENT_MOUSE_PRESSED: 7,
  EVENT_MOUSE_RELEASED: 8,
} as const

export interface InputEvent {
  type: (typeof EventType)[keyof typeof EventType]
  time: number
  altKey: boolean
  ctrlKey: boolean
  metaKey: boolean
  shiftKey: boolean
  keycode?: number
  button?: number
  /** Pointer position in screen coordinates, with mouse events. */
  x?: number
  y?: number
}

export type InputEventName = 'keydown' | 'keyup' | 'mousedown' | 'mouseup'
type InputListener = (event: InputEvent) => void

/** Keyboard and mouse of the whole system, also while another application has the focus. */
export interface InputHook {
  start(): void
  stop(): void
  on(name: InputEventName, listener: InputListener): unknown
  off(name: InputEventName, listener: InputListener): unknown
}

export interface InputEngine {
  uIOhook: InputHook
}

/** Key codes of the input hook: scan codes, with 0x0E00 or 0xE000 added for extended keys. */
export const UiohookKey = {
  ESCAPE: 0x01,
  1: 0x02,
  2: 0x03,
  3: 0x04,
  4: 0x05,
  5: 0x06,
  6: 0x07,
  7: 0x08,
  8: 0x09,
  9: 0x0a,
  0: 0x0b,
  MINUS: 0x0c,
  EQUAL: 0x0d,
  BACKSPACE: 0x0e,
  TAB: 0x0f,
  Q: 0x10,
  W: 0x11,
  E: 0x12,
  R: 0x13,
  T: 0x14,
  Y: 0x15,
  U: 0x16,
  I: 0x17,
  O: 0x18,
  P: 0x19,
  BRACKETLEFT: 0x1a,
  BRACKETRIGHT: 0x1b,
  ENTER: 0x1c,
  CTRL: 0x1d,
  A: 0x1e,
  S: 0x1f,
  D: 0x20,
  F: 0x21,
  G: 0x22,
  H: 0x23,
  J: 0x24,
  K: 0x25,
  L: 0x26,
  SEMICOLON: 0x27,
  QUOTE: 0x28,
  BACKQUOTE: 0x29,
  SHIFT: 0x2a,
  BACKSLASH: 0x2b,
  Z: 0x2c,
  X: 0x2d,
  C: 0x2e,
  V: 0x2f,
  B: 0x30,
  N: 0x31,
  M: 0x32,
  COMMA: 0x33,
  PERIOD: 0x34,
  SLASH: 0x35,
  SHIFTRIGHT: 0x36,
  NUMPADMULTIPLY: 0x37,
  ALT: 0x38,
  SPACE: 0x39,
  CAPSLOCK: 0x3a,
  F1: 0x3b,
  F2: 0x3c,
  F3: 0x3d,
  F4: 0x3e,
  F5: 0x3f,
  F6: 0x40,
  F7: 0x41,
  F8: 0x42,
  F9: 0x43,
  F10: 0x44,
  NUMLOCK: 0x45,
  SCROLLLOCK: 0x46,
  NUMPAD7: 0x47,
  NUMPAD8: 0x48,
  NUMPAD9: 0x49,
  NUMPADSUBTRACT: 0x4a,
  NUMPAD4: 0x4b,
  NUMPAD5: 0x4c,
  NUMPAD6: 0x4d,
  NUMPADADD: 0x4e,
  NUMPAD1: 0x4f,
  NUMPAD2: 0x50,
  NUMPAD3: 0x51,
  NUMPAD0: 0x52,
  NUMPADDECIMAL: 0x53,
  F11: 0x57,
  F12: 0x58,
  F13: 0x5b,
  F14: 0x5c,
  F15: 0x5d,
  F16: 0x63,
  F17: 0x64,
  F18: 0x65,
  F19: 0x66,
  F20: 0x67,
  F21: 0x68,
  F22: 0x69,
  F23: 0x6a,
  F24: 0x6b,
  NUMPADENTER: 0x0e1c,
  CTRLRIGHT: 0x0e1d,
  NUMPADDIVIDE: 0x0e35,
  PRINTSCREEN: 0x0e37,
  ALTRIGHT: 0x0e38,
  HOME: 0x0e47,
  PAGEUP: 0x0e49,
  END: 0x0e4f,
  PAGEDOWN: 0x0e51,
  INSERT: 0x0e52,
  DELETE: 0x0e53,
  META: 0x0e5b,
  METARIGHT: 0x0e5c,
  ARROWUP: 0xe048,
  ARROWLEFT: 0xe04b,
  ARROWRIGHT: 0xe04d,
  ARROWDOWN: 0xe050,
  // The number pad while its lock is off.
  NUMPADHOME: 0xee47,
  NUMPADARROWUP: 0xee48,
  NUMPADPAGEUP: 0xee49,
  NUMPADARROWLEFT: 0xee4b,
  NUMPADARROWRIGHT: 0xee4d,
  NUMPADEND: 0xee4f,
  NUMPADARROWDOWN: 0xee50,
  NUMPADPAGEDOWN: 0xee51,
  NUMPADINSERT: 0xee52,
  NUMPADDELETE: 0xee53,
} as const
