import { expect, test } from 'vitest'
import { UiohookKey } from '#common/engines/input'
import { normalizeHotKeyCode } from '#common/hotkeys/combination'
import { normalizeForHuman } from './for-human'
import { combi2HotKeyCode } from './hot-key-code'

test.each([
  [['cmdorctrl', 'k'], false, { ctrlKey: true, code: 'K', keycode: UiohookKey.K }, 'cmdorctrl+K'],
  [['cmdorctrl', 'k'], true, { metaKey: true, ctrlKey: false }, 'cmdorctrl+K'],
  [['ctrl', 'shift', 'A'], false, { ctrlKey: true, shiftKey: true }, 'cmdorctrl+shift+A'],
  [['ctrl', 'shift', 'A'], true, { ctrlKey: true, metaKey: false }, 'ctrl+shift+A'],
  [['鼠标 4'], false, { button: 4 }, '鼠标 4'],
  [null, false, { ctrlKey: false }, ''],
])('%j (on macOS: %s) is found by its text', (combination, isMac, record, text) => {
  const hotKey = combi2HotKeyCode(combination, isMac)
  expect(hotKey).toMatchObject(record)
  expect(normalizeHotKeyCode(hotKey, isMac)).toBe(text)
})

test.each([
  ['cmdorctrl+shift+a', 'windows', 'Ctrl+Shift+A'],
  ['cmdorctrl+shift+a', 'mac', '⌘+Shift+A'],
  ['ctrl+alt+F2', 'mac', '⌃+⌥+F2'],
  ['alt+numpadplus', 'windows', 'Alt+Num +'],
  ['alt+NUMPAD1', 'linux', 'Alt+Num1'],
  ['meta+鼠标 4', 'windows', 'Win+鼠标4'],
  ['', 'windows', ''],
] as const)('%s on %s reads %s', (hotKey, system, text) => {
  expect(normalizeForHuman(hotKey, system)).toBe(text)
})
