import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { application, connectApplication } from './application.ts'
import { Menu } from './menu.ts'
import { clickItem, openMenus } from './open-menus.ts'

const window = { close: vi.fn(), webContents: { copy: vi.fn() } }

beforeEach(() => {
  connectApplication({
    ...application,
    windows: () => [window as unknown as Electron.BrowserWindow],
    focusedWindow: () => window as unknown as Electron.BrowserWindow,
  })
})

afterEach(() => {
  for (const { menu } of [...openMenus]) menu.closePopup()
})

test('a click reaches the item with its window, and refuses what a person cannot click', () => {
  const click = vi.fn()
  const menu = Menu.buildFromTemplate([
    { label: 'Open', click },
    { label: 'Locked', enabled: false, click },
    { label: 'Secret', visible: false, click },
    { label: 'More', submenu: [{ label: 'Deep', click }] },
  ])
  clickItem(menu, 'Open')
  expect(click).toHaveBeenCalledWith(menu.items[0], window, {})
  clickItem(menu, 'More', 'Deep')
  expect(click).toHaveBeenCalledTimes(2)
  expect(() => clickItem(menu, 'Locked')).toThrow('disabled')
  expect(() => clickItem(menu, 'Secret')).toThrow('no "Secret", but: Open, Locked, More')
  expect(() => clickItem(menu, 'More')).toThrow('submenu')
  expect(click).toHaveBeenCalledTimes(2)
})

test('roles bring label, accelerator and action; a label of the template wins', () => {
  const click = vi.fn()
  const menu = Menu.buildFromTemplate([
    { role: 'copy', label: '复制', click },
    { role: 'selectAll' },
    { role: 'windowMenu' },
  ])
  const [copy, selectAll, windowMenu] = menu.items
  expect(copy).toMatchObject({ label: '复制', accelerator: 'CommandOrControl+C' })
  expect(selectAll).toMatchObject({ label: 'Select All', accelerator: 'CommandOrControl+A' })
  expect(windowMenu?.submenu?.items.map((item) => item.label)).toEqual([
    'Minimize',
    'Zoom',
    'Close',
  ])
  clickItem(menu, '复制')
  expect(window.webContents.copy).toHaveBeenCalledOnce()
  expect(click).not.toHaveBeenCalled()
  clickItem(menu, 'Window', 'Close')
  expect(window.close).toHaveBeenCalledOnce()
})

test('one radio item of a group is checked, and separators part the groups', () => {
  const radio = (label: string, checked = false) => ({ label, checked, type: 'radio' as const })
  const menu = Menu.buildFromTemplate([
    radio('a', true),
    radio('b'),
    { type: 'separator' },
    radio('c'),
    radio('d'),
    { type: 'checkbox', label: 'e' },
  ])
  const checked = () => menu.items.filter((item) => item.checked).map((item) => item.label)
  menu.popup()
  expect(checked()).toEqual(['a', 'c'])
  for (const label of ['b', 'b', 'd', 'e']) clickItem(menu, label)
  expect(checked()).toEqual(['b', 'd', 'e'])
})

test('one menu is open at a time, and closing it is told in the order of the real one', () => {
  const events: string[] = []
  const first = Menu.buildFromTemplate([{ label: 'x', click: () => events.push('click') }])
  first.on('menu-will-show', () => events.push('will show'))
  first.on('menu-will-close', () => events.push('will close'))
  first.popup({ callback: () => events.push('closed') })
  clickItem(first, 'x')
  expect(events).toEqual(['will show', 'will close', 'click', 'closed'])
  first.popup()
  const second = new Menu()
  second.popup()
  expect(openMenus.map((open) => open.menu)).toEqual([second])
  connectApplication({ ...application, windows: () => [], focusedWindow: () => null })
  expect(() => first.popup()).toThrow('without a BaseWindow')
})

test('templates are checked and spare separators dropped', () => {
  const separator = { type: 'separator' as const }
  const menu = Menu.buildFromTemplate([
    separator,
    { label: 'a', id: 'first' },
    separator,
    separator,
    { label: 'b', submenu: [{ label: 'c', id: 'inner' }] },
    separator,
  ])
  expect(menu.items.map((item) => item.type)).toEqual(['normal', 'separator', 'submenu'])
  expect(menu.getMenuItemById('inner')?.label).toBe('c')
  expect(menu.getMenuItemById('none')).toBeNull()
  expect(() => Menu.buildFromTemplate([{}])).toThrow('must have at least one of')
})
