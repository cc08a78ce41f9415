import type { Locator, Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin } from '../local/platform/seeds/people'
import { test } from './harness/test'

const HOME = 6100001
const HALL = 7100002

async function enter(page: Page, channel: number, room: number) {
  await page.evaluate((path) => {
    location.hash = path
  }, `#/channel/${channel}/${room}`)
  await page.locator('#MessageList').waitFor()
}

const dialog = (page: Page) => page.getByRole('dialog')
const button = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true })
/** The list draws only what is in view. */
const scroll = (page: Page, to: 'top' | 'end') =>
  page
    .getByLabel('子频道列表')
    .evaluate((list, end) => list.scrollTo(0, end ? list.scrollHeight : 0), to === 'end')

async function choose(target: Locator, entry: string) {
  await target.click({ button: 'right' })
  await target.page().getByRole('menuitem', { name: entry, exact: true }).click()
}

test('groups are created, changed and deleted; their rooms stay', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  const group = (name: string) => page.getByRole('button', { name, exact: true })
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  await page.getByRole('menuitem', { name: '创建分组' }).click()
  await dialog(page).getByPlaceholder('请输入分组名称').fill('  ')
  await page.keyboard.press('Enter')
  await page.getByText('请输入分组名称').first().waitFor()
  await page.keyboard.type('夏令营')
  await dialog(page).getByRole('combobox').click()
  await page.getByRole('option', { name: '归档分组' }).click()
  await button(page, '创建').click()
  await page.getByText('创建分组成功').waitFor()

  await scroll(page, 'end')
  await choose(group('夏令营'), '修改分组')
  expect(await dialog(page).getByRole('combobox').inputValue()).toBe('归档分组')
  await dialog(page).getByPlaceholder('请输入分组名称').fill('冬令营')
  await button(page, '修改').click()
  await page.getByText('修改分组成功').waitFor()
  await group('冬令营').waitFor()

  await choose(group('攻略'), '删除分组')
  await button(page, '确定').click()
  await page.getByText('删除分组成功').waitFor()
  await group('攻略').waitFor({ state: 'detached' })
  await scroll(page, 'top')
  await vi.waitFor(async () =>
    expect(await page.getByLabel('子频道列表').innerText()).toMatch(/规则答疑.*新人必看/s),
  )
  await choose(page.getByRole('button', { name: '约局' }), '删除子频道')
  await button(page, '确定').click()
  await page.getByText('删除成功').waitFor()
  await page.getByRole('button', { name: '约局' }).waitFor({ state: 'detached' })
})
