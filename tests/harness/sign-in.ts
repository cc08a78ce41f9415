import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { pageStore } from '../../scripts/page-store.mjs'
import type { Application } from './application'
import type { Platform } from './platform'

const START = '#/channel/discover'

/**
 * Signs the user in without a click, in the place of any other, and gives the main window's page
 * once it knows his name.
 */
export async function signIn(app: Application, platform: Platform, uid: number): Promise<Page> {
  const page = await app.window('mainWindow')
  const current = await page.evaluate(async () => (await login.getLoginInfo()).uid)
  if (current !== uid) {
    const data = await platform.control.signIn(uid)
    await page.evaluate((data) => login.loginSuccess(data), data)
  }
  const { nickname } = await platform.control.account(uid)
  await vi.waitFor(async () => {
    const user = await userOf(page)
    expect({ ...user, uid: Number(user.uid) }).toMatchObject({ uid, nickname })
  })
  return page
}

/** Signs whoever is there out, without a click, and gives the main window's page that knows it. */
export async function signOut(app: Application): Promise<Page> {
  const page = await app.window('mainWindow')
  await page.evaluate(async () => {
    if ((await login.getLoginInfo()).token) await login.logout()
  })
  await vi.waitFor(async () => expect((await userOf(page)).token).toBe(''))
  return page
}

const userOf = async (page: Page) =>
  (await pageStore(page)).evaluate(({ getState }) => getState().user.myUserInfo)

/**
 * Leaves nobody signed in, and nothing of what pages have stored, as before the first start. What it
 * gives loads the main window's page.
 */
export async function forgetAll(app: Application): Promise<() => Promise<void>> {
  await tidyUp(app)
  const page = await signOut(app)
  const address = page.url()
  // What a page writes as it ends has to go as well.
  await page.goto('about:blank')
  const browser = await page.context().newCDPSession(page)
  const { origin } = new URL(address)
  await browser.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
  await browser.send('Network.clearBrowserCookies')
  await browser.detach()
  return async () => {
    await page.goto(address)
    await pageStore(page)
  }
}

/** Leaves only the main window open, with its page as after a start; the user stays signed in. */
export async function tidyUp(app: Application): Promise<void> {
  await app.host(({ electron }) => {
    for (const window of electron.BrowserWindow.getAllWindows()) {
      const isMain = window.webContents.getURL().includes('/index.html')
      if (window.isVisible() && !isMain) window.close()
    }
  })
  const page = await app.window('mainWindow')
  await page.evaluate((start) => {
    location.hash = start
  }, START)
  await page.reload()
}
