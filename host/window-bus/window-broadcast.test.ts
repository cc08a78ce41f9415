import type { WebContents } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BroadcastAction } from '#common/ipc/window-bus'
import { callHost, FakePage } from '../testing/electron'
import type { BaseWindow } from '../windows/base-window'
import { openWindows } from '../windows/open-windows'
import { WindowBroadcast } from './window-broadcast'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../logs/logger', () => ({ logger: { error() {} } }))

const bus = new WindowBroadcast()

beforeEach(() => {
  vi.useFakeTimers()
  bus.answerPages()
})
afterEach(() => {
  vi.useRealTimers()
})

function openPage() {
  const page = new FakePage()
  const webContents = page as unknown as WebContents
  openWindows.set(webContents, { webContents } as BaseWindow)
  return {
    page,
    webContents,
    send: (message: Partial<BroadcastAction>) =>
      callHost(page, '@broadcast/message/channel', [
        { type: 'onOutput', invokeId: '', isInvoke: false, payload: 'picture', ...message },
      ]),
    received: () => page.told('@broadcast/channel/renderer/exchange') as BroadcastAction[],
  }
}

test('a listener hears its own page only, whatever sender a message names', async () => {
  const [cropper, other] = [openPage(), openPage()]
  const heard = vi.fn()
  const subscription = bus.on(cropper.webContents, 'onOutput', heard)
  await other.send({ receiverId: cropper.page.id, senderId: cropper.page.id })
  expect(heard).not.toHaveBeenCalled()

  await cropper.send({ receiverId: other.page.id })
  subscription.off()
  await cropper.send({})
  expect(heard.mock.calls).toEqual([['picture']])
})

test('a request completes with its own answer, which is not taken for a request', async () => {
  const { webContents, send, received } = openPage()
  bus.handle(webContents, 'onOutput', () => 'answer to an answer')
  const answer = bus.invoke(webContents, 'onOutput', { imageData: '' })
  await send({ payload: 'a plain message' })
  await send({ invokeId: received()[0]?.invokeId, isInvoke: true, payload: 'the answer' })
  expect(await answer).toBe('the answer')
  expect(received()).toHaveLength(1)
})

test.each([
  ['the window was closed', (page: FakePage) => page.emit('destroyed')],
  ['the page took too long', () => vi.advanceTimersByTime(10_000)],
])('a request fails when %s', async (reason, end) => {
  const { page, webContents } = openPage()
  const answer = bus.invoke(webContents, 'onOutput', { imageData: '' })
  end(page)
  await expect(answer).rejects.toThrow(reason)
})

test('requests of a page get their answers from one handler', async () => {
  const { page, webContents, send, received } = openPage()
  const handler = bus.handle(webContents, 'onOutput', async (payload) => [payload])
  expect(() => bus.handle(webContents, 'onOutput', () => {})).toThrow(
    `The handler of onOutput has been registered at ${page.id}`,
  )
  await send({})
  await send({ isInvoke: true, invokeId: '5_1' })
  await vi.advanceTimersByTimeAsync(0)
  expect(received()).toEqual([
    {
      type: 'onOutput',
      receiverId: page.id,
      senderId: page.id,
      invokeId: '5_1',
      isInvoke: true,
      payload: ['picture'],
    },
  ])

  handler.off()
  bus.handle(webContents, 'onOutput', () => {}).off()
})
