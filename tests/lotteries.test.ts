import dayjs from 'dayjs'
import type { Page } from 'playwright-core'
import readSheets from 'read-excel-file/node'
import { expect, vi } from 'vitest'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { go } from './harness/go'
import { test } from './harness/test'

const CORNER = '6100001/7100015'
const HALL = '6100001/7100002'
const ROUTES = '6100002/7200002'
const IN_CORNER = 5008

const cardOf = (page: Page, description: string) =>
  page.locator('#MessageList [data-id]', { hasText: description })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
async function openPublishing(page: Page) {
  await page.locator('[data-closed]').getByRole('button', { name: '更多', exact: true }).click()
  await page.getByRole('menuitem', { name: '抽奖' }).click()
}

test('a member joins a lottery and wins it', async ({ platform, signIn }) => {
  const page = await signIn(ye)
  await go(page, CORNER)
  await button(page, '正在抽奖').click()
  const card = cardOf(page, '新桌垫两张')
  await card.getByText('进行中').waitFor()
  const open = () => card.getByRole('button', { name: '点击查看' }).click()
  await open()
  const answer = await platform.control.hold('/japi/channel/pc/channelLottery/join')
  await button(page, '参与抽奖').click()
  await page.keyboard.press('Escape')
  await open()
  await answer()
  await page.getByText('参与成功').waitFor()
  // It was opened anew meanwhile.
  await page.getByRole('dialog').getByText('抽奖说明').waitFor()
  await page.keyboard.press('Escape')

  await platform.control.drawLottery(IN_CORNER)
  await card.getByText('夜里写诗').waitFor()
  await card.getByRole('button', { name: '点击查看' }).click()
  await button(page, '哇！中奖啦！').waitFor()
  await page.keyboard.press('Escape')

  await go(page, ROUTES)
  await cardOf(page, '十二份明信片').getByText('共12名').click()
  await button(page, '共12名幸运儿获得奖品').click()
  await button(page, '第2页').click()
  await page.getByRole('dialog').getByText('怕冷的云朵').waitFor()
  await button(page, '返回').click()
  await button(page, '来晚啦，活动已结束').waitFor()
})

/** The first that is started after those of the first day. */
const NEW = 5010

test('a lottery starts once, in the room that it was meant for, and asks its winners for addresses', async ({
  meet,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await go(page, CORNER)
  const reader = await meet(ye)
  await go(reader, CORNER)
  const publishAndLeave = async (description: string) => {
    await openPublishing(page)
    await page.getByRole('textbox', { name: '抽奖说明' }).fill(description)
    const time = dayjs().add(10, 'minute').format('YYYY-MM-DD HH:mm:ss')
    const field = page.getByRole('textbox', { name: '开奖时间' })
    await button(page, '日历').click()
    // Only the calendar goes, and not what is written already.
    await page.mouse.click(20, 400)
    await button(page, '日历').and(page.locator('[aria-expanded="false"]')).waitFor()
    await page.getByPlaceholder('请输入奖品描述').fill('骰子')
    // All that is missing: a lottery can't be drawn at once.
    await field.and(page.locator('[aria-invalid="true"]')).waitFor()
    await field.fill(time)
    await page.getByRole('switch', { name: '开奖后自动收集中奖者收货地址' }).click()
    // What the field shows is no time, and the one before it isn't meant any more.
    await field.fill('2099')
    await button(page, '发布').click()
    await field.fill(time)
    const release = await platform.control.hold('/japi/channel/pc/channelLottery/initiate')
    await button(page, '发布').dblclick()
    await button(page, '关闭').last().click()
    await go(page, HALL)
    await page.locator('#MessageList [data-id^="7100002"]').first().waitFor()
    await release()
  }
  await publishAndLeave('十分钟后\n见')
  await page.getByText('发布成功').waitFor()

  const card = cardOf(reader, '十分钟后')
  await card.getByText('进行中').waitFor()
  expect(await card.count()).toBe(1)
  expect(await cardOf(page, '十分钟后').count()).toBe(0)
  await go(page, CORNER)
  await cardOf(page, '十分钟后').getByText('进行中').waitFor()
  await cardOf(page, '十分钟后').getByText('进行中').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '置顶', exact: true }).click()
  await button(page, '确认').click()
  const pins = page.getByRole('region', { name: '置顶消息' })
  await button(page, '置顶消息').click()
  await pins.getByText('进行中').waitFor()
  await button(page, '收起').click()
  await card.getByRole('button', { name: '点击查看' }).click()
  await button(reader, '参与抽奖').click()
  await reader.getByText('参与成功').waitFor()
  await platform.control.drawLottery(NEW)
  await cardOf(reader, '恭喜以下中奖者：@夜里写诗').getByText('我发起了信息收集').waitFor()
  await button(page, '置顶消息').click()
  await pins.getByText('夜里写诗').waitFor()
  await button(page, '收起').click()

  await platform.control.refuseSend(10140, '')
  await publishAndLeave('找人代练')
  await page.getByText('发送失败').waitFor()
  await go(page, CORNER)
  await page.getByText('点击重试').click()
  await button(page, '确认').click()
  // The review doesn't like it.
  await cardOf(reader, '找人代练').getByText('未通过').waitFor()
})

test('whoever has started lotteries finds them again, with winners and codes', async ({
  app,
  signIn,
}) => {
  const page = await signIn(lin)
  await go(page, CORNER)
  await openPublishing(page)
  await button(page, '抽奖记录').click()
  const oldest = page.getByRole('article').filter({ hasText: '开张第一抽' })
  await vi.waitFor(async () => {
    await page.getByRole('article').last().scrollIntoViewIfNeeded()
    expect(await oldest.count()).toBe(1)
  })
  await oldest.hover()
  await page.mouse.wheel(0, 1000)
  await page.getByText('没有更多了～').waitFor()
  const coded = page.getByRole('article').filter({ hasText: '线上桌游平台' })
  await coded.getByRole('button', { name: '点击查看' }).click()
  await button(page, '激活码').first().hover()
  const { x, y, width, height } = (await page.getByText('ZMK7-2QTA').boundingBox()) ?? new DOMRect()
  await page.mouse.move(x + 1, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 5 })
  await page.mouse.move(x + width - 1, y + height / 2, { steps: 5 })
  await page.mouse.up()
  await expect(page.evaluate(() => String(getSelection()))).resolves.toBe('ZMK7-2QTA')
  await button(page, '激活码').last().hover()
  await page.getByText('未发放：1').waitFor()
  await button(page, '下载').click()
  const downloaded = async (name: string) => {
    const opened = await app.host(({ standIn }) => standIn.opened)
    const path = opened.findLast((target) => target.includes(name))
    const [sheet] = path ? await readSheets(path) : []
    return sheet?.data ?? []
  }
  await vi.waitFor(async () =>
    expect(await downloaded('codes')).toContainEqual(['ZMK7-2QTA', '夜里写诗']),
  )

  await signIn(xia)
  await go(page, ROUTES)
  await cardOf(page, '十二份明信片').getByText('共12名').click()
  await button(page, '共12名幸运儿获得奖品').click()
  await button(page, '下载').click()
  await vi.waitFor(async () => expect(await downloaded('winners')).toHaveLength(1 + 12))
})
