import type { Page } from 'playwright-core'

/** Opens a room on a page for debugging, whose console opens what no control does. */
export async function openForDebugging(
  page: Page,
  firstChannelId: number,
  secondChannelId: number,
) {
  await page.evaluate((hash) => {
    location.hash = hash
  }, `#/channel/${firstChannelId}/${secondChannelId}?zvdg`)
  await page.reload()
}

export async function view(page: Page, name: string, props: object) {
  await page.waitForFunction(() => '__views' in globalThis)
  await page.evaluate(
    ([name, props]) => {
      const { __views } = globalThis as unknown as {
        __views: Record<string, (props: object) => void>
      }
      __views[name]?.(props)
    },
    [name, props] as const,
  )
}
