import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia } from '../local/platform/seeds/people'
import type { ImMessage } from '../src/im/im-records'
import type { TimServices } from '../src/im/tim-services'
import type { Application } from './harness/application'
import type { Platform } from './harness/platform'
import { test } from './harness/test'

declare const __im: TimServices

declare global {
  var received: ImMessage[]
}

const CHANNEL = 6100001
const HALL = 7100002

/** The page of a signed-in application in debug mode, where the chat's service is at hand. */
async function enter(app: Application, platform: Platform, uid: number): Promise<Page> {
  const page = await app.window('mainWindow')
  await page.evaluate((data) => login.loginSuccess(data), await platform.control.signIn(uid))
  await page.evaluate(() => {
    location.hash = '#/channel/discover?zvdg'
  })
  await page.reload()
  await page.waitForFunction(() => '__im' in globalThis)
  expect(await page.evaluate(() => __im.waitIMReady())).toBe(true)
  return page
}

/** Collects what the page hears of the sub-channel. */
const listen = (page: Page, sid: number) =>
  page.evaluate((sid) => {
    globalThis.received = []
    __im.getObservable('rnew', sid).subscribe((messages) => received.push(...messages))
  }, sid)

const textsReceived = (page: Page) =>
  page.evaluate(() => received.map(({ payload }) => payload?.text))

/** Sends texts one after another, each without waiting for the answer to the last one. */
const sendTexts = (page: Page, texts: string[]) =>
  page.evaluate(
    ([texts, fId, sId]) =>
      Promise.all(
        texts.map((text) => __im.sendMsg(__im.createMsg({ type: 1, payload: { text }, fId, sId }))),
      ),
    [texts, CHANNEL, HALL] as const,
  )

test('who signs in is in the chat, and a new token loses nothing', async ({
  app,
  start,
  platform,
}) => {
  const other = await start()
  const [sender, reader] = await Promise.all([
    enter(app, platform, lin),
    enter(other, platform, xia),
  ])
  await listen(reader, HALL)
  const tokens = await platform.requests('/japi/channel/pc/user/bjSign')

  const texts = Array.from({ length: 200 }, (_, index) => `第${index}条`)
  const renewal = reader.evaluate(() => login.refreshToken())
  const answers = await sendTexts(sender, texts)
  await renewal
  expect(answers.map(({ code }) => code)).toEqual(texts.map(() => 0))
  await vi.waitFor(async () => expect(await textsReceived(reader)).toEqual(texts))
  expect(await reader.getByRole('dialog').count()).toBe(0)
  expect(await reader.getByRole('alert').count()).toBe(0)
  await vi.waitFor(async () => {
    const now = await platform.requests('/japi/channel/pc/user/bjSign')
    expect(now.length - tokens.length).toBe(1)
  })
})
