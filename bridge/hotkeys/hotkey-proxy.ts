import { EventType } from '#common/engines/input'
import { type HotKeyCode, normalizeHotKeyCode } from '#common/hotkeys/combination'
import { code2KeyCode, keyCode2Code } from '#common/hotkeys/key-names'
import { type ForwardedInput, INPUT } from '#common/ipc/input'
import { listen } from '../host-link'

export interface HotKeyProxyEvent extends ForwardedInput {
  code: string
  keyOrMouseType?: 'pressed' | 'released'
}

type Combination = readonly string[] | HotKeyCode

export interface RegisteredHotKey {
  /** The text of its combination. */
  key: string
  name: string
  displayName: string
  hotKeyCode: Combination
  callback?: (event: HotKeyProxyEvent) => void
}

interface HotkeyEvents {
  onKeyboardOrMousePressed: [event: HotKeyProxyEvent]
  onHotKeyDispatch: [hotKey: RegisteredHotKey, event: HotKeyProxyEvent]
  onHotKeyPressed: [hotKey: RegisteredHotKey, event: HotKeyProxyEvent]
  onHotKeyReleased: [hotKey: RegisteredHotKey, event: HotKeyProxyEvent]
}

type Listeners = {
  [Name in keyof HotkeyEvents]: Set<(...values: HotkeyEvents[Name]) => void>
}

const keyOrMouseTypes: Record<number, HotKeyProxyEvent['keyOrMouseType']> = {
  [EventType.EVENT_KEY_PRESSED]: 'pressed',
  [EventType.EVENT_MOUSE_PRESSED]: 'pressed',
  [EventType.EVENT_KEY_RELEASED]: 'released',
  [EventType.EVENT_MOUSE_RELEASED]: 'released',
  [EventType.EVENT_MOUSE_CLICKED]: 'released',
}

/**
 * Turns the key and mouse events of the whole system into those of the hotkeys that the page has
 * registered. The host sends them to the main window only.
 */
export class HotkeyProxy {
  readonly keyCode2Code = keyCode2Code
  readonly code2KeyCode = code2KeyCode
  readonly #hotKeys = new Map<string, RegisteredHotKey>()
  readonly #listeners: Listeners = {
    onKeyboardOrMousePressed: new Set(),
    onHotKeyDispatch: new Set(),
    onHotKeyPressed: new Set(),
    onHotKeyReleased: new Set(),
  }
  #isSettingMode = false
  /** By the name of the key that is down. */
  readonly #pressed = new Map<string, { hotKey: RegisteredHotKey; event: HotKeyProxyEvent }>()

  constructor() {
    listen(INPUT.HOT_KEY_PROXY, (input) => this.#take(input))
  }

  /** A name registered again keeps its place and has only the new combination. */
  registeHotKey(hotKey: Omit<RegisteredHotKey, 'key' | 'displayName'> & { displayName?: string }) {
    const { name, displayName = name, hotKeyCode } = hotKey
    this.#hotKeys.set(name, { ...hotKey, displayName, key: toKey(hotKeyCode) })
  }

  isHotKeyExists(combination: Combination): [found: boolean, hotKey?: RegisteredHotKey] {
    const hotKey = this.#find(combination)
    return [hotKey !== undefined, hotKey]
  }

  /**
   * While a new hotkey is being recorded, every event goes to "onKeyboardOrMousePressed" and no
   * hotkey acts. Those that are down are let go.
   */
  toggleMode(isSettingMode: boolean) {
    this.#isSettingMode = isSettingMode
    for (const { event } of [...this.#pressed.values()]) {
      const isKey = event.type === EventType.EVENT_KEY_PRESSED
      const type = isKey ? EventType.EVENT_KEY_RELEASED : EventType.EVENT_MOUSE_RELEASED
      this.#release({ ...event, type, keyOrMouseType: 'released' })
    }
  }

  on<Name extends keyof HotkeyEvents>(
    name: Name,
    listener: (...values: HotkeyEvents[Name]) => void,
  ) {
    this.#listeners[name].add(listener)
  }

  off<Name extends keyof HotkeyEvents>(
    name: Name,
    listener: (...values: HotkeyEvents[Name]) => void,
  ) {
    this.#listeners[name].delete(listener)
  }

  #emit<Name extends keyof HotkeyEvents>(name: Name, ...values: HotkeyEvents[Name]) {
    for (const listener of [...this.#listeners[name]]) listener(...values)
  }

  #take(input: ForwardedInput) {
    const code = keyCode2Code({ keyCode: input.keycode, button: input.button })
    if (!code) return
    const event = { ...input, code, keyOrMouseType: keyOrMouseTypes[input.type] }
    if (this.#isSettingMode) {
      this.#emit('onKeyboardOrMousePressed', event)
      return
    }
    if (event.keyOrMouseType === 'released') {
      this.#release(event)
      return
    }
    const hotKey = this.#find(event)
    // A key that is held repeats its press, maybe with other modifiers.
    const held = this.#pressed.get(code)?.hotKey ?? hotKey
    if (!hotKey || held !== hotKey) return
    this.#pressed.set(code, { hotKey, event })
    this.#dispatch(hotKey, event)
    this.#emit('onHotKeyPressed', hotKey, event)
  }

  /** What was pressed ends with its key, whichever modifiers are still held by then. */
  #release(event: HotKeyProxyEvent) {
    const hotKey = this.#pressed.get(event.code)?.hotKey
    if (!hotKey) return
    this.#pressed.delete(event.code)
    this.#dispatch(hotKey, event)
    this.#emit('onHotKeyReleased', hotKey, event)
  }

  #dispatch(hotKey: RegisteredHotKey, event: HotKeyProxyEvent) {
    hotKey.callback?.(event)
    this.#emit('onHotKeyDispatch', hotKey, event)
  }

  #find(combination: Combination) {
    const key = toKey(combination)
    return key ? [...this.#hotKeys.values()].find((hotKey) => hotKey.key === key) : undefined
  }
}

const toKey = (combination: Combination) =>
  normalizeHotKeyCode(combination, hostChannel.environment.platform === 'mac')
