import type { TextStore } from './clipboard'
import type { WebContents } from './web-contents'

/** The browser's clipboard, which only a page with the focus gets at. */
export function browserClipboard(findPage: () => WebContents | undefined): TextStore {
  async function ask(code: string): Promise<unknown> {
    const page = findPage()
    if (!page) throw new Error('No window is open that could reach the clipboard')
    const pretendFocus = (enabled: boolean) =>
      page.order(({ session }) => session.tell('Emulation.setFocusEmulationEnabled', { enabled }))
    pretendFocus(true)
    try {
      return await page.executeJavaScript(code, true)
    } finally {
      pretendFocus(false)
    }
  }
  return {
    readText: async () => `${await ask('navigator.clipboard.readText()')}`,
    writeText: async (text) => {
      await ask(`navigator.clipboard.writeText(${JSON.stringify(text)})`)
    },
  }
}
