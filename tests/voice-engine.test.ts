import type { Page } from 'playwright-core'
import { lin, ye } from '../local/platform/seeds/people'
import { go } from './harness/go'
import { test } from './harness/test'

const HOME = 6100001
const TABLE = 7100004

async function enter(page: Page) {
  await go(page, `${HOME}/${TABLE}`)
  await page.getByRole('button', { name: '进入语音聊天' }).click()
  await page.getByText('语音已连接').waitFor()
}

test('nobody stays in a voice room without a window that could hang up', async ({
  app,
  meet,
  signIn,
}) => {
  const other = await meet(ye)
  await enter(other)
  const visitor = other.locator(`[data-sid="${TABLE}"]`).getByText('林间小鹿')
  for (const end of [
    (page: Page) => page.reload(),
    (page: Page) => page.evaluate(() => login.logout()),
    () => app.restart(),
  ]) {
    const page = await signIn(lin)
    await enter(page)
    await visitor.waitFor()
    await end(page)
    await visitor.waitFor({ state: 'detached' })
  }
})

test('an engine that breaks down is a lost connection, and the next one works', async ({
  app,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page)
  await app.host(({ electron }) => {
    for (const { webContents } of electron.BrowserWindow.getAllWindows()) {
      if (webContents.getURL().endsWith('/voice-engine')) webContents.forcefullyCrashRenderer()
    }
  })
  await page.getByText('网络异常，连接已断开').waitFor()
  await enter(page)
})
