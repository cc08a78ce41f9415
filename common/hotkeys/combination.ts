import { keyCode2Code } from './key-names'

/**
 * A combination as the input hook reports it. It is stored as a list of names instead: modifiers
 * first, the key last.
 */
export interface HotKeyCode {
  ctrlKey?: boolean
  shiftKey?: boolean
  altKey?: boolean
  metaKey?: boolean
  /** Name of the key, or else its code or the number of the mouse button. */
  code?: string
  keycode?: number
  button?: number
}

/** "cmdorctrl" is the system's main modifier, so that a stored combination serves every system. */
const getCrossplatformHotKey = (isMac: boolean) =>
  ({
    ctrlKey: isMac ? 'ctrl' : 'cmdorctrl',
    shiftKey: 'shift',
    altKey: 'alt',
    metaKey: isMac ? 'cmdorctrl' : 'meta',
  }) as const

export function hotKeyCode2Combi(hotKey: HotKeyCode | undefined, isMac: boolean): string[] {
  if (!hotKey) return []
  const modifiers = Object.entries(getCrossplatformHotKey(isMac))
    .filter(([flag]) => hotKey[flag as keyof HotKeyCode])
    .map(([, name]) => name as string)
  const key = hotKey.code || keyCode2Code({ keyCode: hotKey.keycode, button: hotKey.button })
  return key && !modifiers.includes(key) ? [...modifiers, key] : modifiers
}

/** The text by which combinations are compared. */
export function normalizeHotKeyCode(
  hotKey: readonly string[] | HotKeyCode | undefined,
  isMac: boolean,
): string {
  const isList = (value: typeof hotKey): value is readonly string[] => Array.isArray(value)
  return (isList(hotKey) ? hotKey : hotKeyCode2Combi(hotKey, isMac)).join('+')
}
