import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { pageStore } from '../../scripts/page-store.mjs'
import type { Application } from './application'
import type { Platform } from './platform'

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
  const store = await pageStore(page)
  await vi.waitFor(async () => {
    const user = await store.evaluate(({ getState }) => getState().user.myUserInfo)
    expect({ ...user, uid: Number(user.uid) }).toMatchObject({ uid, nickname })
  })
  return page
}
