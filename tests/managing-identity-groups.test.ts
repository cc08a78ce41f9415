import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { lin } from '../local/platform/seeds/people'
import { test } from './harness/test'

const HOME = 6100001
const HALL = 7100002

async function enter(page: Page) {
  await page.evaluate((path) => {
    location.hash = path
  }, `#/channel/${HOME}/${HALL}`)
  await page.locator('#MessageList').waitFor()
}

test('a right click on a room names its administrators', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page)
  const dialog = page.getByRole('dialog')
  const open = async () => {
    const rooms = page.getByRole('complementary', { name: '子频道' })
    await rooms.getByText('约局', { exact: true }).first().click({ button: 'right' })
    await page.getByRole('menuitem', { name: '设置子频道管理员' }).click()
    await dialog.getByText('「约局」管理员设置').waitFor()
    await dialog.getByRole('checkbox').nth(10).waitFor()
  }
  const chosen = dialog.getByRole('checkbox', { checked: true })
  await open()
  expect(await chosen.count()).toBe(1)
  await dialog.getByRole('textbox').press('Backspace')
  await dialog.getByRole('textbox').fill('写诗')
  await dialog.getByRole('checkbox', { name: '夜里写诗' }).click()
  await dialog.getByRole('button', { name: '确定' }).click()
  await page.getByText('修改成功').waitFor()
  await open()
  await dialog.getByRole('checkbox', { name: '夜里写诗', checked: true }).waitFor()
  expect(await chosen.count()).toBe(1)
})

test('a manager ranks groups, renames one and shows it a room', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page)
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  await page.getByRole('menuitem', { name: '频道管理' }).click()
  const dialog = page.getByRole('dialog').first()
  await dialog.getByRole('button', { name: '身份组与权限' }).click()
  const rows = dialog.locator('tbody tr')
  await rows.filter({ hasText: '裁判组' }).dragTo(rows.filter({ hasText: '带新人' }))
  await page.getByText('修改成功').waitFor()
  await expect.poll(() => rows.nth(3).innerText()).toContain('裁判组')

  await rows.nth(3).getByRole('button', { name: '修改' }).click()
  await dialog.getByPlaceholder('请输入身份组名称').fill('裁判 & 记分')
  await dialog.getByRole('button', { name: '保存' }).click()
  await dialog.getByRole('navigation').getByText('裁判 & 记分').waitFor()
  await dialog.getByRole('button', { name: /可查看的子频道/ }).click()
  const rooms = page.getByRole('dialog').last()
  await rooms.getByRole('checkbox', { name: '管理室' }).click()
  await rooms.getByRole('button', { name: '保存' }).click()
  await dialog.getByRole('button', { name: /可查看的子频道\s*1个/ }).waitFor()
})
