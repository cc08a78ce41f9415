import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { lin, ye } from '../local/platform/seeds/people'
import { filesWith } from './harness/files-with'
import { go } from './harness/go'
import { test } from './harness/test'

const firstChannelId = 6100001
const HALL = 7100002
const MEETING = 7100003
const CHECK = '/japi/channel/pc/chat/pipRightCheck'

const enter = (page: Page, room: number) => go(page, `${firstChannelId}/${room}`)
const openMenu = (page: Page) =>
  page.locator('[data-closed]').getByRole('button', { name: '更多', exact: true }).click()
const entry = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true })
const entries = (page: Page) => page.getByRole('menuitem').allInnerTexts()

test('a room offers what the server opens there, in pages that know who is there', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, MEETING)
  await openMenu(page)
  await entry(page, '换号').waitFor()
  const both = ['上传图片/视频', '抽奖', '信息收集']
  expect(await entries(page)).toEqual([...both, '组队', '公会拍卖', '换号'])

  await entry(page, '组队').click()
  const team = page.frameLocator('iframe[title=组队]')
  await team.getByText('林间小鹿，你好').waitFor()
  await team.getByText('约局').waitFor()
  const data = { bizType: EnumBizType.DriveBlack, data: { schemeId: 4021 } }
  await platform.control.postMessages(MEETING, [{ uid: ye, data }])
  await team.getByText('4021').waitFor()
  // Only its own page may close it.
  await page.evaluate(() => {
    const data = { clicked: true }
    window.postMessage({ type: 'StopGame_wzry_play_with', data }, '*')
  })
  await team.getByRole('button', { name: '重新报到' }).click()
  await expect.poll(() => team.getByText('约局').count()).toBe(2)

  await platform.control.failWithStatus(CHECK, 503, 2)
  await enter(page, HALL)
  await page.locator('iframe[title=组队]').waitFor({ state: 'detached' })
  await openMenu(page)
  expect(await entries(page)).toEqual(['上传图片/视频'])
  await expect.poll(() => entries(page)).toEqual(both)
  await page.keyboard.press('Escape')

  await enter(page, MEETING)
  await openMenu(page)
  await entry(page, '公会拍卖').click()
  const auction = page.frameLocator('iframe[title=公会拍卖]')
  await auction.getByText('林间小鹿，你好').waitFor()
  const bid = (price: number, room: number) =>
    platform.control.notify({ firstChannelId }, EnumBizType.AuctionNewPrice, {
      firstChannelId,
      secondChannelIdList: [room],
      price,
    })
  await bid(1201, HALL)
  await bid(1301, MEETING)
  await auction.getByText('1301').waitFor()
  expect(await auction.getByText('1201').count()).toBe(0)
})

test('the heat of a channel leads to what gives it', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await page.getByRole('button', { name: '本周热度' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('heading', { name: '热度奖励' }).waitFor()
  await dialog.getByText('(2/3)').waitFor()
  await dialog.getByRole('button', { name: '热度明细' }).click()
  await dialog.frameLocator('iframe').getByText('开一场抽奖').waitFor()
  await dialog.getByRole('button', { name: '返回' }).click()
  await dialog.getByText('(2/3)').waitFor()
})

test('the token that pages have in their address leaves no trace on the disk', async ({
  app,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, MEETING)
  for (const name of ['组队', '公会拍卖', '换号', '信息收集']) {
    await openMenu(page)
    await entry(page, name).click()
    const dialog = page.getByRole('dialog')
    await dialog.frameLocator('iframe').getByText('林间小鹿，你好').waitFor()
    await page.keyboard.press('Escape')
    await dialog.waitFor({ state: 'detached' })
  }
  const token = await page.evaluate(() => login.getToken())
  // Not every page says that the browser may not keep it.
  const address = `${platform.addresses.main}/topic/newcomers?token=${token}`
  await page.evaluate(async (address) => (await fetch(address)).text(), address)
  await app.restart()
  expect(await filesWith(app.dataFolder, [token])).toEqual([])
})
