import { beforeEach, expect, test, vi } from 'vitest'
import { application, connectApplication } from './application.ts'
import { Menu } from './menu.ts'
import { NativeImage } from './native-image.ts'
import { clickItem, openMenus } from './open-menus.ts'
import { placePointer, screen } from './screen.ts'
import { Tray, trays, useTray } from './tray.ts'

beforeEach(() => {
  vi.stubEnv('DISPLAY', '')
  connectApplication({ ...application, isReady: () => true })
})

test('a person reaches the icon and its menu until it is destroyed', () => {
  const tray = new Tray(NativeImage.createEmpty())
  expect(trays).toEqual([tray])
  const events: unknown[][] = []
  tray.on('click', (...details) => events.push(['click', ...details]))
  tray.on('right-click', () => events.push(['right-click']))
  useTray(tray, 'click')
  expect(events).toEqual([['click', {}, tray.getBounds(), { x: 1908, y: 1068 }]])
  useTray(tray, 'right-click')
  expect(events).toHaveLength(2)

  const open = vi.fn()
  tray.setContextMenu(Menu.buildFromTemplate([{ label: '打开', click: open }]))
  useTray(tray, 'right-click')
  expect(events).toHaveLength(2)
  expect(openMenus.map(({ menu }) => menu)).toEqual([tray.contextMenu])
  if (tray.contextMenu) clickItem(tray.contextMenu, '打开')
  expect(open).toHaveBeenCalledOnce()

  tray.destroy()
  expect(trays).toEqual([])
  expect(() => tray.setToolTip('x')).toThrow('Tray is destroyed')
  expect(() => new Tray('/no/such/icon.png')).toThrow('Failed to load image from path')
})

test('the pointer is over the icon while a test points at it', () => {
  const tray = new Tray(NativeImage.createEmpty())
  const move = vi.fn()
  tray.on('mouse-move', move)
  useTray(tray, 'mouse-move')
  expect(move).toHaveBeenCalledWith({}, screen.getCursorScreenPoint())
  placePointer(null)
  tray.destroy()
})
