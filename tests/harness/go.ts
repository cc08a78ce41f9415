import type { Page } from 'playwright-core'

/** Leads the main window to a channel, or to a room in it: `6100001/7100002`. */
export const go = (page: Page, path: string): Promise<void> =>
  page.evaluate((hash) => {
    location.hash = hash
  }, `#/channel/${path}`)
