import { expect, vi } from 'vitest'
import type { Application } from './application'

/** Place, size and state of the window with this name. */
export async function look(app: Application, name: string) {
  const page = await app.window(name)
  const reply = await page.evaluate(() => hostChannel.invoke('@broadcast/message/getWindowId'))
  if (!reply.ok) throw new Error(reply.message)
  return app.host(({ electron }, id) => {
    const window = electron.BrowserWindow.getAllWindows().find((open) => open.webContents.id === id)
    return (
      window && {
        ...window.getBounds(),
        isVisible: window.isVisible(),
        isOnTop: window.isAlwaysOnTop(),
      }
    )
  }, reply.value)
}

/** Only the host knows: the page of a window that was never shown takes itself for visible. */
export const whenVisible = (app: Application, name: string, isVisible: boolean) =>
  vi.waitFor(async () => expect(await look(app, name)).toMatchObject({ isVisible }))
