import { UiohookKey } from '../engines/input'

const MouseButtons = {
  '鼠标 左键': 1,
  '鼠标 右键': 2,
  '鼠标 中键': 3,
  '鼠标 4': 4,
  '鼠标 5': 5,
  '鼠标 6': 6,
  '鼠标 7': 7,
  '鼠标 8': 8,
  '鼠标 9': 9,
  '鼠标 10': 10,
} as const

const keyCodes = new Map<string, number>(Object.entries(UiohookKey))
const buttons = new Map<string, number>(Object.entries(MouseButtons))

const invert = (codes: Map<string, number>) =>
  new Map([...codes].map(([name, code]) => [code, name]))
const keyNames = invert(keyCodes)
const buttonNames = invert(buttons)

/** Name of a key or mouse button. One without a name goes by its number. */
export function keyCode2Code({ keyCode, button }: { keyCode?: number; button?: number }): string {
  if (keyCode) return keyNames.get(keyCode) ?? String(keyCode)
  if (button) return buttonNames.get(button) ?? String(button)
  return ''
}

/** The other way round. */
export function code2KeyCode(
  name?: string,
): { keyCode: number | string } | { button: number | string } | undefined {
  if (!name) return undefined
  if (name.startsWith('鼠标')) return { button: buttons.get(name) ?? name }
  return { keyCode: keyCodes.get(name.toUpperCase()) ?? name }
}
