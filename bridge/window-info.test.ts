/*
 * Checks the ways in which a page can get its window's info: already set on the global, answered
 * by the host, or set later and announced by a message. A separate event target plays the page's
 * window, so a test can post messages to the code's own listener.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SubWindowInfo } from '#common/ipc/window'
import { whenBridgeReady } from './window-info'

const info: SubWindowInfo = { name: 'loginBox', initialParams: {}, isUnmountOnHide: true }
const page = new EventTarget()
const invoke = vi.fn()

beforeEach(() => {
  vi.stubGlobal('hostChannel', { invoke })
  // Stubbing it even as undefined lets the clean-up remove whatever a test or the code assigns, so
  // no info leaks into the next test.
  vi.stubGlobal('__HOST_KIVO_SUBWINDOWINFO__', undefined)
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page))
})

afterEach(() => {
  invoke.mockReset()
  vi.unstubAllGlobals()
})

const post = (data: unknown) => page.dispatchEvent(new MessageEvent('message', { data }))

test('takes what the host has set without asking', async () => {
  globalThis.__HOST_KIVO_SUBWINDOWINFO__ = info
  expect(await whenBridgeReady()).toBe(info)
  expect(invoke).not.toHaveBeenCalled()
})

test('asks the host and keeps the answer for the page', async () => {
  invoke.mockResolvedValue({ ok: true, value: info })
  expect(await whenBridgeReady()).toBe(info)
  expect(globalThis.__HOST_KIVO_SUBWINDOWINFO__).toBe(info)
})

test('waits for the host to set it when the host has no answer yet', async () => {
  // An empty text is falsy, so it isn't stored and the code goes on to wait.
  invoke.mockResolvedValue({ ok: true, value: '' })
  const ready = vi.fn()
  whenBridgeReady().then(ready)
  await vi.waitFor(() => expect(invoke).toHaveBeenCalled())
  await Promise.resolve()
  // Announced while the global is still unset, so it must not complete the wait.
  post({ type: '_host_subwindowinfo_ready' })
  globalThis.__HOST_KIVO_SUBWINDOWINFO__ = info
  // Data may be null, and reading its type must not throw inside the listener.
  post(null)
  post({ type: 'something else' })
  await new Promise((resolve) => setImmediate(resolve))
  expect(ready).not.toHaveBeenCalled()

  post({ type: '_host_subwindowinfo_ready' })
  await vi.waitFor(() => expect(ready).toHaveBeenCalledWith(info))
})

test('notices what the host set while it was answering', async () => {
  // No message follows here: the test passes only if the global is read again after the answer.
  invoke.mockImplementation(async () => {
    globalThis.__HOST_KIVO_SUBWINDOWINFO__ = info
    return { ok: true, value: '' }
  })
  expect(await whenBridgeReady()).toBe(info)
})
