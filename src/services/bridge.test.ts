import { afterEach, expect, test, vi } from 'vitest'
import { getBridge } from './bridge'

afterEach(() => vi.unstubAllGlobals())

test('a handle taken before the bridge has published anything works afterwards', () => {
  const messageBox = getBridge('messageBox')
  expect(messageBox.bridge).toBeUndefined()
  expect(messageBox.resizeWindow).toBeUndefined()

  const entry = { resizeWindow: vi.fn() }
  vi.stubGlobal('api', { isMac: () => true })
  vi.stubGlobal('channelBridge', { messageBox: entry })

  messageBox.resizeWindow({ height: 80 })
  expect(entry.resizeWindow).toHaveBeenCalledWith({ height: 80 })
  expect(messageBox.bridge).toBe(entry)
  expect(messageBox.api.isMac()).toBe(true)
  expect(getBridge('loginBox').bridge).toBeUndefined()
})
