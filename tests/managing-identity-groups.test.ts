import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { admin, lin, xia } from '../local/platform/seeds/people'
import { signedInClient } from '../local/platform/web-api-client'
import { agreeToLoss } from './harness/agree-to-loss'
import { go } from './harness/go'
import { test } from './harness/test'

const HOME = 6100001
const HALL = 7100002
const PC = '/japi/channel/pc'
const NEWCOMERS = 9011
const REGULARS = 9012

async function enter(page: Page) {
  await go(page, `${HOME}/${HALL}`)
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

/** The page of identity groups in the management of the open channel. */
async function manageGroups(page: Page) {
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  await page.getByRole('menuitem', { name: '频道管理' }).click()
  const dialog = page.getByRole('dialog').first()
  await dialog.getByRole('button', { name: '身份组与权限' }).click()
  return { dialog, rows: dialog.locator('tbody tr') }
}

test('a manager ranks groups, renames one and shows it a room', async ({
  platform,
  signIn,
  meet,
}) => {
  const [page, member] = await Promise.all([signIn(lin), meet(xia)])
  await Promise.all([enter(page), enter(member)])
  const { dialog, rows } = await manageGroups(page)
  const drag = (name: string, to: string) =>
    rows.filter({ hasText: name }).dragTo(rows.filter({ hasText: to }))
  const shown = async () => (await rows.locator('td:first-child').allInnerTexts()).slice(4, 7)
  await expect.poll(shown).toEqual(['带新人', '周六常客', '裁判组'])
  const other = await signedInClient(platform.addresses, admin)
  const toTop = { currentDiyGid: REGULARS, preDiyGid: 0, nextDiyGid: NEWCOMERS, type: 1 }
  await other.http.post(`${PC}/identityGroup/edit/index`, { firstChannelId: HOME, ...toTop })
  await drag('裁判组', '带新人')
  await page.getByText('身份组已变更，请重试').waitFor()
  await expect.poll(shown).toEqual(['周六常客', '带新人', '裁判组'])
  const answer = await platform.control.hold(`${PC}/identityGroup/edit/index`)
  await drag('裁判组', '带新人')
  await drag('带新人', '周六常客')
  await answer()
  const saved = async () => {
    const path = `${PC}/v3/identityGroup/manage`
    const params = { firstChannelId: HOME }
    const { data } = await other.http.get<{ name: string }[]>(path, { params })
    return data?.slice(3, 6).map(({ name }) => name)
  }
  await expect.poll(saved).toEqual(['带新人', '周六常客', '裁判组'])

  // No hand is quite still while it clicks, and a row can be dragged.
  const change = rows.filter({ hasText: '裁判组' }).getByRole('button', { name: '修改' })
  const { x = 0, y = 0 } = (await change.boundingBox()) ?? {}
  await page.mouse.move(x + 5, y + 9)
  await page.mouse.down()
  await page.mouse.move(x + 11, y + 9)
  await page.mouse.up()
  await dialog.getByPlaceholder('请输入身份组名称').fill('裁判 &lt; 记分')
  const [, identityGroupId] =
    (await dialog.locator('[aria-current=true][id]').last().getAttribute('id'))?.split('-') ?? []
  const look = { identityGroupId, name: '裁判组', color: '#123456' }
  await other.http.post(`${PC}/identityGroup/edit/basicInfo`, { firstChannelId: HOME, ...look })
  await dialog.getByRole('button', { name: '保存' }).click()
  await dialog.getByRole('navigation').getByText('裁判 &lt; 记分').waitFor()
  await dialog.getByRole('button', { name: look.color, pressed: true }).waitFor()

  await platform.control.failWithStatus(`${PC}/group/rank/list`, 503)
  await dialog.getByRole('button', { name: /可查看的子频道/ }).click()
  const rooms = page.getByRole('dialog').last()
  await rooms.getByRole('checkbox', { name: '管理室', disabled: true }).waitFor()
  await rooms.getByRole('checkbox', { name: '管理室', disabled: false }).click()
  await rooms.getByRole('button', { name: '保存' }).click()
  await dialog.getByRole('button', { name: /可查看的子频道\s*1个/ }).waitFor()
  await member.getByRole('complementary', { name: '子频道' }).getByText('管理室').waitFor()
})

test('a name changed back while it is saved stays, and is saved without an answer', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page)
  const { dialog, rows } = await manageGroups(page)
  await rows.filter({ hasText: '带新人' }).getByRole('button', { name: '修改' }).click()
  const name = dialog.getByPlaceholder('请输入身份组名称')
  const save = dialog.getByRole('button', { name: '保存' })
  await name.fill('老带新')
  const answer = await platform.control.hold(`${PC}/identityGroup/edit/basicInfo`)
  const answerList = await platform.control.hold(`${PC}/v3/identityGroup/manage`)
  await save.click()
  await name.fill('带新人')
  await answer()
  await page.getByText('修改身份组信息成功').waitFor()
  await save.waitFor()
  expect(await name.inputValue()).toBe('带新人')
  await answerList()

  await platform.control.cutAnswer(`${PC}/identityGroup/edit/basicInfo`)
  await save.click()
  await page.getByText('网络繁忙').waitFor()
  await save.waitFor({ state: 'detached' })
  expect(await name.inputValue()).toBe('带新人')
})

test('a group is made beside another, filled, labelled and deleted', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page)
  const { dialog, rows } = await manageGroups(page)
  await rows.filter({ hasText: '带新人' }).getByRole('button', { name: '修改' }).click()
  await dialog.getByRole('button', { name: '创建身份组' }).click()
  await page.getByRole('menuitem', { name: '常规创建' }).click()
  const made = dialog.getByRole('navigation').getByText('自定义身份组')
  await made.waitFor()
  await dialog.getByText('暂无成员').waitFor()

  await dialog.getByRole('button', { name: '添加成员' }).click()
  const picker = page.getByRole('dialog').last()
  await picker.getByRole('checkbox', { name: '夜里写诗' }).click()
  await picker.getByRole('button', { name: '确定' }).click()
  await dialog.getByText('夜里写诗').waitFor()

  await dialog.getByRole('navigation').getByText('全体成员').click()
  const members = dialog.locator('img')
  // As the scroll bar does: what can be seen of the page still ends above the list's end.
  const pull = () =>
    members.nth(5).evaluate((picture) => {
      picture.closest('div')?.parentElement?.scrollTo(0, 10_000)
    })
  await expect.poll(() => pull().then(() => members.count())).toBeGreaterThan(30)
  await made.click()

  const labelled = async () => {
    const requests = await platform.requests(`${PC}/identityGroup/setShowTag`)
    return requests.filter(({ method }) => method === 'POST').length
  }
  await dialog.getByRole('switch', { name: '显示到聊天子频道' }).click()
  await expect.poll(labelled).toBe(1)
  const tag = dialog.getByPlaceholder(/默认身份组名称/)
  const first = await tag.inputValue()
  for (const [index, text] of ['夜猫', first].entries()) {
    await tag.fill(text)
    await tag.blur()
    await expect.poll(labelled).toBe(2 + index)
  }

  await made.click({ button: 'right' })
  await page.getByRole('menuitem', { name: '删除身份组' }).click()
  await page.getByText('您确定要删除 自定义身份组 吗？').waitFor()
  await agreeToLoss(page)
  await page.getByText('删除身份组成功').waitFor()
  await expect.poll(() => rows.filter({ hasText: '自定义身份组' }).count()).toBe(0)

  // Another manager deletes one that is about to be opened.
  const other = await signedInClient(platform.addresses, admin)
  const group = { firstChannelId: HOME, identityGroupId: REGULARS }
  await other.http.post(`${PC}/identityGroup/delete`, group)
  await rows.filter({ hasText: '周六常客' }).getByRole('button', { name: '修改' }).click()
  await rows.filter({ hasText: '裁判' }).waitFor()
  expect(await rows.filter({ hasText: '周六常客' }).count()).toBe(0)
})

test('a group by fans attributes fills itself', async ({ platform, signIn }) => {
  const page = await signIn(admin)
  await page.getByText('星河电台').first().click()
  await page.locator('#MessageList').waitFor()
  const { dialog } = await manageGroups(page)
  await dialog.getByRole('button', { name: /按粉丝属性创建/ }).click()
  const add = dialog.getByRole('button', { name: '添加成员', exact: true })
  await add.waitFor()
  const id = await dialog.locator('[aria-current=true][id]').last().getAttribute('id')
  // Conditions of before would undo what another manager has changed.
  await platform.control.failWithStatus(`${PC}/identityGroup/manage/detail`, 503)
  await add.click()
  await page.getByText('网络繁忙').waitFor()
  await add.click()
  const conditions = page.getByRole('dialog').last()
  await conditions.getByRole('checkbox', { name: /粉丝牌等级/ }).click()
  await conditions.getByRole('textbox').fill('51')
  await conditions.getByRole('button', { name: '确认' }).click()
  await page.getByText('请在粉丝牌子等级处输入1～50的数字').waitFor()
  await conditions.getByRole('textbox').fill('20')
  // Another manager adds a condition meanwhile.
  const other = await signedInClient(platform.addresses, admin)
  await other.http.post(`${PC}/identityGroup/edit/diy`, {
    firstChannelId: page.url().split('/').at(-2),
    identityGroupId: id?.split('-')[1],
    fansAttributeTypes: JSON.stringify([{ fansAttributeType: 1, value: 0 }]),
  })
  await conditions.getByRole('button', { name: '确认' }).click()
  await page.getByText('修改身份组粉丝属性成功').waitFor()
  await dialog.getByRole('button', { name: '返回' }).click()
  const made = dialog.locator('tbody tr').filter({ hasText: '自定义身份组' })
  await expect.poll(() => made.innerText()).toMatch(/粉丝属性\s*9/)
})
