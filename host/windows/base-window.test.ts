import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BrowserWindow as FakeWindow } from '../testing/electron'
import { BaseWindow } from './base-window'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../logs/logger', () => ({ logger: { info() {}, error() {} } }))

const SHOWN = '@baseWindow/onShown'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

function openWindow(hideWindowWhenClose = true) {
  const base = new BaseWindow('subwindow', {
    name: 'createChannel',
    initialParams: { from: 'start' },
    hideWindowWhenClose,
  })
  const window = base.window as unknown as FakeWindow
  const events: string[] = []
  base.on('onCloseOrHide', () => events.push('onCloseOrHide'))
  base.on('onClose', () => events.push('onClose'))
  return { base, window, page: window.webContents, events }
}

test.each([
  ['a close that only hides', true, 'close', ['onCloseOrHide', 'onCloseOrHide', 'onClose']],
  ['a hide', true, 'hide', ['onCloseOrHide']],
  ['a real close', false, 'close', ['onCloseOrHide', 'onClose']],
] as const)('%s is raised 300 ms later', async (_name, hidesOnClose, action, raised) => {
  const { base, window, events } = openWindow(hidesOnClose)
  window.emit('ready-to-show')
  await base.show()
  if (action === 'close') window.close()
  else base.hide()

  expect(window.isDestroyed()).toBe(!hidesOnClose)
  await vi.advanceTimersByTimeAsync(299)
  expect(events).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(events).toEqual(raised)
})

test('the page gets the parameters of a show once it listens', async () => {
  const { base, window, page } = openWindow()
  const shown = base.show({ picture: 1 })
  await vi.advanceTimersByTimeAsync(0)
  expect(window.isShown).toBe(false)

  window.emit('ready-to-show')
  expect(await shown).toBe(true)
  expect(page.told(SHOWN)).toEqual([])

  base.onContainerReady()
  expect(page.told(SHOWN)).toEqual([{ picture: 1 }])
})

test('showing a window that is open or minimised brings it back as it is', async () => {
  const { base, window, page } = openWindow()
  base.onContainerReady()
  window.emit('ready-to-show')
  await base.show()
  window.minimize()

  expect(await base.show({ picture: 2 })).toBeUndefined()
  expect(window.isSmall).toBe(false)
  expect(await base.show({ picture: 3 })).toBeUndefined()
  expect(page.told(SHOWN)).toEqual([{ from: 'start' }])
})

test('a window that was closed while minimised opens anew', async () => {
  const { base, window, page } = openWindow()
  base.onContainerReady()
  window.emit('ready-to-show')
  await base.show()
  window.minimize()
  window.close()

  expect(await base.show({ picture: 2 })).toBe(true)
  expect(window).toMatchObject({ isShown: true, isSmall: false })
  expect(page.told(SHOWN)).toEqual([{ from: 'start' }, { picture: 2 }])
})

test('whoever waits for a window is told when it is closed first', async () => {
  const { base, window } = openWindow(false)
  const waiting = Promise.all([base.show(), base.whenDomReady(), base.whenRenderReady()])
  window.close()
  expect(await waiting).toEqual([undefined, false, false])
})

test('a page that crashed or was reloaded is told how its window was shown', async () => {
  const { base, window, page } = openWindow()
  window.emit('ready-to-show')
  base.onContainerReady()
  await base.show({ picture: 1 })
  window.loadURL.mockClear()
  page.emit('render-process-gone', {}, { reason: 'crashed' })
  await vi.advanceTimersByTimeAsync(0)
  expect(window.loadURL).toHaveBeenCalledOnce()
  expect(page.told(SHOWN)).toEqual([{ picture: 1 }])

  base.onContainerReady()
  expect(page.told(SHOWN)).toEqual([{ picture: 1 }, { picture: 1 }])

  base.onContainerReady()
  expect(page.told(SHOWN)).toHaveLength(3)
  base.hide()
  base.onContainerReady()
  expect(page.told(SHOWN)).toHaveLength(3)
})

test('a page that crashes again is loaded in another place, but not without end', async () => {
  const { window, page } = openWindow()
  window.loadURL.mockClear()
  const crash = () => {
    page.emit('render-process-gone', {}, { reason: 'crashed' })
    return vi.advanceTimersByTimeAsync(100)
  }
  await crash()
  await crash()
  await crash()
  const address = 'zvpages://app/subwindow.html'
  const loads = [[address], [`${address}#/channel/discover`]]
  expect(window.loadURL.mock.calls).toEqual(loads)

  await vi.advanceTimersByTimeAsync(10_000)
  await crash()
  expect(window.loadURL.mock.calls).toEqual([...loads, [address]])
})

test('a window whose closes are real closes when its page crashes', () => {
  const { window, page } = openWindow(false)
  page.emit('render-process-gone', {}, { reason: 'crashed' })
  vi.advanceTimersByTime(0)
  expect(window.isDestroyed()).toBe(true)
})
