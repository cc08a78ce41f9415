import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { pageStore } from '../scripts/page-store.mjs'
import type { Application } from './harness/application'
import { test } from './harness/test'

const UID = 30010001
const OTHER_UID = 30010003

const address = (page: Page) => page.evaluate(() => location.hash)
const go = (page: Page, hash: string) =>
  page.evaluate((hash) => {
    location.hash = hash
  }, hash)
const isAt = (page: Page, hash: string) =>
  page.waitForFunction((hash) => location.hash === hash, hash)

/** What the host tells the main window's page when a link, a notice or the tray leads somewhere. */
const sendTo = (app: Application, action: unknown) =>
  app.host(({ electron }, action) => {
    const window = electron.BrowserWindow.getAllWindows().find((each) =>
      each.webContents.getURL().includes('/index.html'),
    )
    const receiverId = window?.webContents.id
    const message = { type: 'onRouteAction', receiverId, senderId: 0, invokeId: '' }
    window?.webContents.send('@broadcast/channel/renderer/exchange', {
      ...message,
      isInvoke: false,
      payload: action,
    })
  }, action)

test('the page follows its user: discovery, the last room, sign-in and sign-out', async ({
  signOut,
  platform,
}) => {
  const page = await signOut()
  const sizes = async () => {
    const requests = await platform.requests('/wgapi/live/livetool/mhome/resizeConfig')
    return requests.filter(({ method }) => method === 'GET')
  }
  await isAt(page, '#/channel/discover')
  await vi.waitFor(async () => expect(await sizes()).not.toEqual([]))
  const asked = await sizes()
  expect(asked[0]?.headers).not.toHaveProperty('auth')
  await go(page, '#/channel/5/9?source=2')
  await isAt(page, '#/channel/discover')

  const data = await platform.control.signIn(UID)
  await page.evaluate(async (data) => {
    await login.loginSuccess(data)
    const visits = { [String((await login.getLoginInfo()).uid)]: { fid: 5, sid: 9 } }
    localStorage.setItem('ZVCHANNEL_BROWER_HISTORY', JSON.stringify(visits))
  }, data)
  await page.locator('#private-letter').waitFor({ state: 'attached' })
  await go(page, '#/')
  await isAt(page, '#/channel/5/9?source=2')
  await go(page, '#/nowhere/at/all')
  await isAt(page, '#/channel/discover')

  const profiles = async () => {
    const requests = await platform.requests('/Virovo/member/myinfo')
    return requests.filter(({ method }) => method === 'GET').length
  }
  await expect.poll(profiles).toBe(1)
  await go(page, '#/channel/5/9?source=2')
  // Hidden as soon as the server says that there is no such channel.
  await page.locator('aside[aria-label="子频道"]').waitFor({ state: 'attached' })
  const next = await platform.control.signIn(OTHER_UID)
  await page.evaluate((data) => login.loginSuccess(data), next)
  // The guards let him in as well, which his own record tells.
  await vi.waitFor(async () => {
    const { multiUser } = await (await pageStore(page)).evaluate(({ getState }) => getState())
    expect(multiUser.entities[OTHER_UID].lastestChannelBrowerHistory).toEqual({ 5: 9 })
  })
  await expect.poll(profiles).toBe(2)
  await page.evaluate(() => login.logout())
  await isAt(page, '#/channel/discover')
  await page.locator('#private-letter').waitFor({ state: 'detached' })
  expect(await profiles()).toBe(2)
  expect(await sizes()).toEqual(asked)
})

test('private letters slide in, and only their own page is heard', async ({ signIn }) => {
  const page = await signIn(UID)
  const letters = page.locator('#private-letter')
  const frame = await vi.waitFor(() => {
    const found = page.frames().find((each) => each.url().includes('/H5/chat/index'))
    if (!found) throw new Error('The letters are not loaded yet')
    return found
  })
  await frame.getByText('还没有私信').waitFor({ state: 'attached' })
  await page.getByRole('button', { name: '私信' }).click()
  const width = await page.evaluate(() => innerWidth)
  await vi.waitFor(async () =>
    expect(await letters.boundingBox()).toEqual({ x: width - 564, y: 40, width: 564, height: 419 }),
  )

  const badge = page.getByRole('button', { name: '私信' }).locator('b')
  const count = { type: 'sendToclientLeft', data: { num: 7 } }
  await page.evaluate((count) => postMessage(count), count)
  await frame.evaluate((count) => parent.postMessage(count, '*'), { ...count, data: { num: 3 } })
  await expect.poll(() => badge.textContent()).toBe('3')

  const answers = await frame.evaluate(async () => {
    const types: string[] = []
    const hearTwice = new Promise<void>((resolve) =>
      addEventListener('message', ({ data }) => {
        types.push(data.type)
        if (types.filter((type) => type === 'getToken').length === 2) resolve()
      }),
    )
    for (const type of ['initLetter', 'closeLetter', 'initLetter']) {
      parent.postMessage({ type }, '*')
    }
    await hearTwice
    return types
  })
  expect(answers).toEqual(['getToken', 'getToken'])
  await letters.waitFor({ state: 'hidden' })

  for (const isInside of [false, true]) {
    await page.getByRole('button', { name: '私信' }).click()
    await letters.waitFor()
    if (isInside) await frame.getByText('还没有私信').click()
    await page.keyboard.press('Escape')
    await letters.waitFor({ state: 'hidden' })
  }
  expect(await letters.evaluate((element) => element === document.activeElement)).toBe(false)

  await go(page, '#/channel/6100001/7100002')
  await page.getByRole('button', { name: '私信' }).click()
  await letters.waitFor()
  await page.getByRole('textbox', { name: '消息' }).click()
  await page.keyboard.press('Escape')
  await letters.waitFor({ state: 'hidden' })
})

test('the host leads the page to channels, which nothing covers then, and offers a new version', async ({
  app,
  signIn,
}) => {
  const page = await signIn(UID)
  const link = { type: 'gotoChannelFromShare', payload: { fid: 6100001, sid: 7100002 } } as const
  await sendTo(app, link)
  await isAt(page, '#/channel/6100001/7100002?source=7')
  await sendTo(app, link)
  await page.getByText('已在当前频道').waitFor()
  expect(await address(page)).toBe('#/channel/6100001/7100002?source=7')

  const click = (name: string | RegExp) => page.getByRole('button', { name }).click()
  const choose = async (name: string) => {
    await page.locator('[data-closed]').getByRole('button', { name: '更多', exact: true }).click()
    await page.getByRole('menuitem', { name, exact: true }).click()
  }
  const coverings = [
    [() => click(/^设置$/), 7100003],
    [() => choose('公会拍卖'), 7100002],
    [() => click('本周热度'), 7100003],
    [() => choose('换号'), 7100002],
  ] as const
  for (const [cover, sid] of coverings) {
    await cover()
    await page.getByRole('dialog').waitFor()
    await sendTo(app, { type: 'gotoChannel', payload: { fid: 6100001, sid } })
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }

  await app.host(({ electron }) => {
    for (const { webContents } of electron.BrowserWindow.getAllWindows()) {
      webContents.send('updateAvailable', { info: { version: '1.7.0' } })
      webContents.send('updateDownLoaded', {})
    }
  })
  await page.getByRole('button', { name: '发现新版本，点击重启更新' }).waitFor()

  await app.host(({ electron }) => {
    for (const { webContents } of electron.BrowserWindow.getAllWindows()) {
      for (const message of ['一', '二']) webContents.send('updateError', { error: { message } })
    }
  })
  await page.getByRole('dialog').getByText('二').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(1)
  // Nothing here can install it.
  await page.getByRole('button', { name: '请重试' }).click()
  await page.getByText('网络异常，请稍后再试').waitFor()
})
