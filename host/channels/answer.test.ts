/*
 * Checks whom `answer` serves and how its replies look: `ok` with a value, or `ok: false` with a
 * message. Every test registers a handler on the same channel and calls it through `callHost`, as
 * a page would.
 */
import type { WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import { IPC_EVENT } from '#common/channels/general'
import { callHost, FakePage } from '../testing/electron'
import type { BaseWindow } from '../windows/base-window'
import { openWindows } from '../windows/open-windows'
import { answer } from './answer'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../logs/logger', () => ({ logger: { error() {} } }))

function openPage() {
  const page = new FakePage()
  // The page is entered among the open windows. An empty object will do for its window, as the
  // handlers here ignore their caller.
  openWindows.set(page as unknown as WebContents, {} as BaseWindow)
  return page
}

test('a window made again registers its answers again', async () => {
  const page = openPage()
  answer(IPC_EVENT.GET_DEVICE_ID, () => 'first')
  // The second registration must neither throw nor leave the first handler in place.
  answer(IPC_EVENT.GET_DEVICE_ID, () => 'second')
  expect(await callHost(page, IPC_EVENT.GET_DEVICE_ID)).toEqual({ ok: true, value: 'second' })
})

test("a failure reaches the page in the handler's own words", async () => {
  answer(IPC_EVENT.GET_DEVICE_ID, () => Promise.reject(new Error('No device')))
  const reply = await callHost(openPage(), IPC_EVENT.GET_DEVICE_ID)
  expect(reply).toEqual({ ok: false, message: 'No device' })
})

test.each([
  ['a frame inside a page', { parent: {}, url: 'zvpages://app/index.html' }],
  ['a foreign page', { parent: null, url: 'https://app.example/index.html' }],
  ['a page that only begins like an own one', { parent: null, url: 'zvpages://app.example/' }],
  ['a frame that is gone', null],
])('%s gets no answer', async (_name, frame) => {
  const handler = vi.fn(() => 'id')
  answer(IPC_EVENT.GET_DEVICE_ID, handler)
  const reply = await callHost(openPage(), IPC_EVENT.GET_DEVICE_ID, [], frame as object)
  expect(reply).toMatchObject({ ok: false })
  // The refusal has to come before the handler runs, since its effects couldn't be taken back
  // afterwards.
  expect(handler).not.toHaveBeenCalled()
})
