import { beforeEach, expect, test, vi } from 'vitest'
import { normalizeAccelerator } from './accelerator.ts'
import { application, connectApplication } from './application.ts'
import { globalShortcut, pressShortcut } from './global-shortcut.ts'

beforeEach(() => {
  connectApplication({ ...application, isReady: () => true })
  globalShortcut.unregisterAll()
})

test.each([
  ['CmdOrCtrl+Shift+A', 'Ctrl+Shift+a'],
  ['shift + control + a', 'Ctrl+Shift+a'],
  ['Esc', 'escape'],
  ['Ctrl+Plus', 'Ctrl+Shift+='],
  ['Alt+!', 'Alt+Shift+1'],
  ['F24', 'f24'],
  ['F25', null],
  ['Ctrl+Shift', null],
  ['Ctrl+Nonsense', null],
  ['截图', null],
  ['', null],
])('%s names the keys %s', (accelerator, keys) => {
  expect(normalizeAccelerator(accelerator)).toBe(keys)
})

test('a taken accelerator is refused in every spelling until it is released', () => {
  const capture = vi.fn()
  expect(globalShortcut.register('Esc', capture)).toBe(true)
  expect(globalShortcut.register('escape', () => {})).toBe(false)
  expect(pressShortcut('Escape')).toBe(true)
  expect(capture).toHaveBeenCalledOnce()
  globalShortcut.unregister('ESC')
  expect(pressShortcut('Esc')).toBe(false)
  expect(() => globalShortcut.register('Ctrl', capture)).toThrow('conversion failure from Ctrl')
})

test('several accelerators are registered all or not at all', () => {
  globalShortcut.register('F2', () => {})
  globalShortcut.registerAll(['F1', 'F2'], () => {})
  expect(globalShortcut.isRegistered('F1')).toBe(false)
  expect(globalShortcut.isRegistered('F2')).toBe(true)
})
