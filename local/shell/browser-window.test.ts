import { expect, test, vi } from 'vitest'
import { application, connectApplication } from './application'
import { BrowserWindow, connectWindows } from './browser-window'
import type { ContentsOptions } from './web-contents'

const page = vi.hoisted(() => ({ tell: (() => {}) as ContentsOptions['onWindowMessage'] }))

vi.mock('./web-contents', () => ({
  WebContents: class {
    constructor({ onWindowMessage }: ContentsOptions) {
      page.tell = onWindowMessage
    }
    once() {}
    order(action: (opened: object) => void) {
      action({ session: { tell() {} } })
    }
  },
}))

test('a window out of sight takes no focus, and comes back as it was', async () => {
  const session = { tell() {}, send: async () => ({ bounds: { windowState: 'normal' } }) }
  connectApplication({ ...application, isReady: () => true })
  connectWindows({ contentsOptions: () => ({ browser: { session } }), created() {} } as never)
  const window = new BrowserWindow()

  for (const leave of ['hide', 'minimize'] as const) {
    window.show()
    window.maximize()
    window[leave]()
    page.tell({ kind: 'window', event: 'focus' })
    expect(window.isFocused()).toBe(false)
  }
  // The desktop has brought it back.
  page.tell({ kind: 'window', event: 'change' })
  await vi.waitFor(() => expect(window.isMaximized()).toBe(true))
  expect(window.isFocused()).toBe(true)
})
