import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { callHost, type BrowserWindow as FakeWindow } from '../testing/electron'
import { broadcast } from '../window-bus/window-broadcast'
import { BaseWindow } from './base-window'
import { whenDone } from './outcome'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../logs/logger', () => ({ logger: { info() {}, error() {} } }))

const channel = { firstChannelId: '1', secondChannelId: '2' }

beforeEach(() => {
  vi.useFakeTimers()
  broadcast.answerPages()
})
afterEach(() => {
  vi.useRealTimers()
})

function makeDialog() {
  const base = new BaseWindow('subwindow', { name: 'createChannel', hideWindowWhenClose: true })
  const window = base.window as unknown as FakeWindow
  window.emit('ready-to-show')
  return {
    window,
    async ask() {
      await base.show()
      return whenDone(base, 'channelCreateSuccess')
    },
    sendResult: () =>
      callHost(window.webContents, '@broadcast/message/channel', [
        { type: 'channelCreateSuccess', payload: channel, invokeId: '', isInvoke: false },
      ]),
  }
}

test('a result wins over the close that follows it', async () => {
  const { window, ask, sendResult } = makeDialog()
  const outcomes = Promise.all([ask(), ask()])
  await vi.advanceTimersByTimeAsync(0)
  sendResult()
  window.close()
  await vi.advanceTimersByTimeAsync(300)
  const expected = { type: 'channelCreateSuccess', payload: channel }
  expect(await outcomes).toEqual([expected, expected])
})

test('the close of an earlier showing ends its own request only', async () => {
  const { window, ask, sendResult } = makeDialog()
  const first = ask()
  await vi.advanceTimersByTimeAsync(0)
  window.close()
  await vi.advanceTimersByTimeAsync(100)

  const second = ask()
  await vi.advanceTimersByTimeAsync(300)
  expect(await first).toBeUndefined()
  sendResult()
  expect(await second).toMatchObject({ payload: channel })
})
