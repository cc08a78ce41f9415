import { EventEmitter } from 'node:events'
import {
  EventType,
  type InputEvent,
  type InputEventName,
  type InputHook,
} from '#common/engines/input'

const TYPES = {
  keydown: EventType.EVENT_KEY_PRESSED,
  keyup: EventType.EVENT_KEY_RELEASED,
  mousedown: EventType.EVENT_MOUSE_PRESSED,
  mouseup: EventType.EVENT_MOUSE_RELEASED,
} as const

const listeners = new EventEmitter<Record<InputEventName, [InputEvent]>>()
let running = false

/** Hears nothing of the system's own keys: its events are those of `feedInput`. */
export const uIOhook: InputHook = {
  start() {
    running = true
  },
  stop() {
    running = false
  },
  on: (name, listener) => listeners.on(name, listener),
  off: (name, listener) => listeners.off(name, listener),
}

/** Acts as the keyboard or the mouse; answers whether the hook was running and somebody listened. */
export function feedInput(name: InputEventName, details: Partial<InputEvent>): boolean {
  if (!running) return false
  return listeners.emit(name, {
    type: TYPES[name],
    time: Date.now(),
    altKey: false,
    ctrlKey: false,
    metaKey: false,
    shiftKey: false,
    ...details,
  })
}
