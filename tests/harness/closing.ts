import type { Page } from 'playwright-core'

/** Does what closes the page's window. The page may be gone before the action has its answer. */
export async function closing(page: Page, action: (page: Page) => Promise<unknown>) {
  const closed = page.waitForEvent('close')
  closed.catch(() => {})
  await action(page).catch((error: Error) => {
    if (!/closed/.test(error.message)) throw error
  })
  await closed
}
