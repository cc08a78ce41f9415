import type {} from '#bridge/globals'
import type { HotKeyCode } from '#common/hotkeys/combination'
import { code2KeyCode } from '#common/hotkeys/key-names'

const FLAGS: Record<string, 'ctrlKey' | 'shiftKey' | 'altKey' | 'metaKey'> = {
  ctrl: 'ctrlKey',
  shift: 'shiftKey',
  alt: 'altKey',
  meta: 'metaKey',
}

/** A stored combination, as the input hook reports one. */
export function combi2HotKeyCode(
  combination?: readonly string[] | null,
  isMac = api.isMac(),
): HotKeyCode {
  const hotKey: HotKeyCode = { ctrlKey: false, shiftKey: false, altKey: false, metaKey: false }
  for (const name of combination ?? []) {
    const flag = name === 'cmdorctrl' ? (isMac ? 'metaKey' : 'ctrlKey') : FLAGS[name]
    if (flag) hotKey[flag] = true
    else Object.assign(hotKey, readKey(name))
  }
  return hotKey
}

function readKey(name: string): HotKeyCode {
  const key = code2KeyCode(name) ?? {}
  return {
    code: name.toUpperCase(),
    keycode: 'keyCode' in key ? Number(key.keyCode) : undefined,
    button: 'button' in key ? Number(key.button) : undefined,
  }
}
