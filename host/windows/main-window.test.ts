import { app } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setQuitWhenCloseMainWindow } from '../startup/quit-rules'
import type { BrowserWindow as FakeWindow } from '../testing/electron'
import { MainWindow } from './main-window'
import { winRestoreManager } from './restore-marker'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../logs/logger', () => ({ logger: { info() {}, error() {} } }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(app.quit).mockClear()
})
afterEach(() => {
  vi.useRealTimers()
})

function openMainWindow() {
  const main = new MainWindow()
  return { main, window: main.window as unknown as FakeWindow }
}

test.each([
  ['close', true, 1],
  ['close', false, 0],
  ['hide', true, 0],
] as const)('a %s, with the setting %s, quits %i times', async (action, quits, times) => {
  setQuitWhenCloseMainWindow(quits)
  const { main, window } = openMainWindow()
  if (action === 'close') window.close()
  else main.hide()
  await vi.advanceTimersByTimeAsync(300)
  expect(app.quit).toHaveBeenCalledTimes(times)
})

test('the page learns which restore was the user’s', () => {
  const { main, window } = openMainWindow()
  const events = () => window.webContents.send.mock.calls.splice(0).map(([channel]) => channel)

  winRestoreManager.autoRestore(main.window)
  window.minimize()
  window.restore()
  expect(events()).toEqual(['event::mainWindow:restoreByClick', 'event::mainWindow:show'])

  window.minimize()
  winRestoreManager.autoRestore(main.window)
  expect(events()).toEqual(['event::mainWindow:show'])
})

test('a page that hangs is ended when the user wants it loaded again, in another place', async () => {
  const { window } = openMainWindow()
  window.emit('unresponsive')
  await vi.advanceTimersByTimeAsync(0)
  expect(window.webContents.forcefullyCrashRenderer).toHaveBeenCalledOnce()
  window.webContents.emit('render-process-gone', {}, { reason: 'crashed' })
  await vi.advanceTimersByTimeAsync(0)
  expect(window.loadURL).toHaveBeenLastCalledWith('zvpages://app/index.html#/channel/discover')
})
