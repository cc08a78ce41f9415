import { afterEach, expect, test, vi } from 'vitest'
import { EventType, type InputEvent, UiohookKey } from '#common/engines/input'
import type { ForwardedInput } from '#common/ipc/input'
import { HotkeyProxy } from './hotkey-proxy'

function openProxy(platform = 'windows') {
  let hear = (_event: object, _input: ForwardedInput) => {}
  vi.stubGlobal('hostChannel', {
    environment: { platform },
    on(_channel: string, listener: typeof hear) {
      hear = listener
    },
  })
  const proxy = new HotkeyProxy()
  const heard: string[] = []
  proxy.on('onHotKeyDispatch', ({ name }) => heard.push(`${name} dispatch`))
  proxy.on('onHotKeyPressed', ({ name }) => heard.push(`${name} pressed`))
  proxy.on('onHotKeyReleased', ({ name }) => heard.push(`${name} released`))
  proxy.on('onKeyboardOrMousePressed', ({ code }) => heard.push(`captured ${code}`))
  const input = (details: Partial<InputEvent>) => {
    const windowBounds = { x: 0, y: 0, width: 960, height: 600 }
    const modifiers = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false }
    const type = EventType.EVENT_KEY_PRESSED
    hear({}, { type, time: 0, windowBounds, ...modifiers, ...details })
    return heard.splice(0)
  }
  return { proxy, input }
}

afterEach(() => vi.unstubAllGlobals())

test('a hotkey acts while exactly its modifiers are held, and ends with its key', () => {
  const { proxy, input } = openProxy()
  proxy.registeHotKey({ name: 'talk', hotKeyCode: ['F2'] })
  proxy.registeHotKey({ name: 'mouse', hotKeyCode: { button: 4 } })
  const { F2 } = UiohookKey
  expect(input({ keycode: F2 })).toEqual(['talk dispatch', 'talk pressed'])
  expect(input({ keycode: F2, type: EventType.EVENT_KEY_RELEASED })).toEqual([
    'talk dispatch',
    'talk released',
  ])
  const released = { type: EventType.EVENT_KEY_RELEASED }
  expect(input({ keycode: F2, shiftKey: true })).toEqual([])
  expect(input({ keycode: F2, ...released })).toEqual([])
  input({ keycode: F2 })
  expect(input({ keycode: F2, shiftKey: true, ...released })).toEqual([
    'talk dispatch',
    'talk released',
  ])
  expect(input({ button: 4, type: EventType.EVENT_MOUSE_PRESSED })).toEqual([
    'mouse dispatch',
    'mouse pressed',
  ])
  expect(input({ keycode: 0 })).toEqual([])
})

test.each([
  { platform: 'windows', held: { ctrlKey: true }, other: { metaKey: true } },
  { platform: 'mac', held: { metaKey: true }, other: { ctrlKey: true } },
])('one stored combination means the main modifier of $platform', ({ platform, held, other }) => {
  const { proxy, input } = openProxy(platform)
  proxy.registeHotKey({ name: 'capture', hotKeyCode: ['cmdorctrl', 'A'] })
  expect(input({ keycode: UiohookKey.A, ...held })).toHaveLength(2)
  expect(input({ keycode: UiohookKey.A, ...other })).toEqual([])
})

test('recording a hotkey takes every event and finds who holds the combination', () => {
  const { proxy, input } = openProxy()
  proxy.registeHotKey({ name: 'first', displayName: '截图', hotKeyCode: ['F2'] })
  proxy.registeHotKey({ name: 'second', hotKeyCode: ['F2'] })
  proxy.registeHotKey({ name: 'unset', hotKeyCode: [] })
  expect(input({ keycode: UiohookKey.F2 })).toEqual(['first dispatch', 'first pressed'])
  proxy.toggleMode(true)
  expect(input({ keycode: UiohookKey.F2 })).toEqual([
    'first dispatch',
    'first released',
    'captured F2',
  ])
  proxy.toggleMode(false)

  expect(proxy.isHotKeyExists({ code: 'F2' })).toMatchObject([true, { displayName: '截图' }])
  expect(proxy.isHotKeyExists([])).toEqual([false, undefined])
  proxy.registeHotKey({ name: 'first', hotKeyCode: ['F3'] })
  expect(input({ keycode: UiohookKey.F2 })).toEqual(['second dispatch', 'second pressed'])
})
