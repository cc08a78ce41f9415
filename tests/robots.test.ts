import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { ye } from '../local/platform/seeds/people'
import { test } from './harness/test'

const QUESTIONS = '6100001/7100012'
const COMMANDS = '/japi/channel/pc/v3/robot/channel/command'

const bar = (page: Page) => page.getByRole('textbox', { name: '消息' })
const list = (page: Page) => page.getByRole('listbox', { name: '机器人指令' })

/** Begins a new text in the room for questions, which has two robots. */
async function write(page: Page, text: string) {
  await bar(page).click()
  await page.keyboard.press('ControlOrMeta+A')
  await page.keyboard.press('Backspace')
  await page.keyboard.type(text)
}

test('a robot does what he is told, and opens pages that know their user', async ({
  app,
  platform,
  signIn,
}) => {
  const page = await signIn(ye)
  await page.evaluate((path) => {
    // The lot that decides whether the bar speaks of robots.
    Math.random = () => 0.1
    location.hash = path
  }, `#/channel/${QUESTIONS}`)
  await page.getByText('输入 @或/ 唤出机器人').waitFor()
  await write(page, '/')
  await list(page).waitFor()
  expect(await list(page).getByText('机器人', { exact: true }).count()).toBe(2)
  await page.keyboard.press('ArrowDown')
  await list(page).getByRole('option', { name: '掷骰', selected: true }).waitFor()
  await page.keyboard.press('Enter')
  expect(await bar(page).innerText()).toBe('@骰子女巫 掷骰')
  await page.keyboard.press('Enter')
  await page.getByText(/夜里写诗掷出了 \d 点/).waitFor()

  // Whoever was asked for before, only the one who was mentioned last shows his commands.
  const mention = async (name: string) => {
    await write(page, `@${name}`)
    await page.getByRole('option', { name }).click()
    await list(page).getByRole('group', { name }).waitFor()
  }
  const release = await platform.control.hold(`${COMMANDS}/query`)
  await mention('骰子女巫')
  await mention('规则通')
  await release()
  const option = (name: string) => list(page).getByRole('option', { name })
  await option('查规则').waitFor()
  expect(await list(page).getByRole('group').count()).toBe(1)

  const frame = page.locator('iframe[title=iframe]')
  await option('查规则').click()
  await frame.contentFrame().getByText('夜里写诗').waitFor()
  expect(await frame.boundingBox()).toMatchObject({ width: 375, height: 650 })
  await frame.contentFrame().getByRole('button', { name: '关闭' }).click()
  // What fails is asked for again.
  await platform.control.failWithStatus(`${COMMANDS}/queryBatch`, 503)
  await write(page, '/')
  await option('外站规则').click()
  await frame.contentFrame().getByText('访客').waitFor()
  expect(await frame.getAttribute('src')).not.toContain('token')
  await frame.contentFrame().getByRole('button', { name: '关闭' }).click()

  await platform.control.failWithStatus(`${COMMANDS}/detail`, 503)
  await page.getByRole('button', { name: '规则通' }).last().click()
  const card = page.getByRole('dialog', { name: '用户卡片' })
  await card.getByRole('button', { name: '新人手册' }).click()
  await page.getByText('指令详情信息获取失败~').waitFor()
  await page.getByRole('button', { name: '规则通' }).last().click()
  await card.getByRole('button', { name: '@他' }).click()
  await option('新人手册').click()
  await expect
    .poll(() => app.host(({ standIn }) => standIn.opened))
    .toContainEqual(expect.stringContaining('/topic/newcomers'))
})
