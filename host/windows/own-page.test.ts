import { EventEmitter } from 'node:events'
import { shell, type WebContents } from 'electron'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { PRESSED } from '#common/ipc/window'
import { keepToPage } from './own-page'

vi.mock('electron', () => ({ shell: { openExternal: vi.fn(async () => {}) } }))
vi.mock('../logs/logger', () => ({ logger: { error() {} } }))

const setWindowOpenHandler = vi.fn()
const page = Object.assign(new EventEmitter(), { setWindowOpenHandler })
keepToPage(page as unknown as WebContents, 'zvpages://app/index.html')
const openWindow = (url: string) => setWindowOpenHandler.mock.calls[0]?.[0]({ url })
const press = () => page.emit('ipc-message', {}, PRESSED)

beforeAll(() => void vi.useFakeTimers())
beforeEach(() => {
  vi.advanceTimersByTime(1000)
  vi.mocked(shell.openExternal).mockClear()
})
afterAll(() => void vi.useRealTimers())

test.each([
  ['https://zerva.example/a?b=1', true],
  ['http://zerva.example/', true],
  ['file:///etc/passwd', false],
  ['zvchannel://main', false],
  ['javascript:alert(1)', false],
  ['not an address', false],
])('a page that opens %s reaches the browser: %s', (url, isOpened) => {
  press()
  expect(openWindow(url)).toEqual({ action: 'deny' })
  expect(vi.mocked(shell.openExternal).mock.calls).toEqual(isOpened ? [[url]] : [])
})

test('a page reaches the browser once for each press, and once for a double click', () => {
  openWindow('https://zerva.example/unasked')
  press()
  openWindow('https://zerva.example/clicked')
  press()
  openWindow('https://zerva.example/clicked')
  vi.advanceTimersByTime(1000)
  openWindow('https://zerva.example/unasked')
  press()
  openWindow('https://zerva.example/later')
  expect(vi.mocked(shell.openExternal).mock.calls).toEqual([
    ['https://zerva.example/clicked'],
    ['https://zerva.example/later'],
  ])
})

test.each([
  ['will-navigate', { url: 'https://zerva.example/' }, true],
  ['will-navigate', { url: 'zvpages://app/subwindow.html' }, true],
  ['will-navigate', { url: 'zvpages://app/index.html#/channel/1' }, false],
  ['will-redirect', { url: 'https://zerva.example/', isMainFrame: true }, true],
  ['will-redirect', { url: 'https://zerva.example/', isMainFrame: false }, false],
])('%s to %j is refused: %s', (name, details, isRefused) => {
  const preventDefault = vi.fn()
  page.emit(name, { ...details, preventDefault })
  expect(preventDefault.mock.calls.length > 0).toBe(isRefused)
})
