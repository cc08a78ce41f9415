import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { signedInClient } from '../local/platform/web-api-client'
import { pageStore } from '../scripts/page-store.mjs'
import { agreeToLoss } from './harness/agree-to-loss'
import { go } from './harness/go'
import type { Platform } from './harness/platform'
import { test } from './harness/test'

const lin = 30010001
const ye = 30010003
const admin = 30010004
const visitor = 30010015
const HOME = 6100001
const HALL = 7100002
const CARD = '/japi/channel/pc/v3/user/card'

/** Until the room is entered, not only its title shown. */
async function enter(page: Page, sid: number, fid = HOME) {
  await go(page, `${fid}/${sid}`)
  const store = await pageStore(page)
  await vi.waitFor(async () => {
    const open = await store.evaluate(({ getState }) => getState().common.channel)
    expect(open).toMatchObject({ secondChannelId: sid, isEntered: true })
  })
}
const members = (page: Page) => page.getByRole('complementary', { name: '成员列表' })
const member = (page: Page, name: string) => members(page).getByRole('button', { name })
const item = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true })
const card = (page: Page) => page.getByRole('dialog', { name: '用户卡片' })
const title = (page: Page, name: string) => page.getByRole('main').getByRole('heading', { name })

/** What a manager does on his own computer. */
async function asOwner(platform: Platform, path: string, fields: object) {
  const { http } = await signedInClient(platform.addresses, lin)
  const { hashUid } = await platform.control.account(ye)
  const place = { firstChannelId: HOME, hashUid }
  const { error } = await http.post(`/japi/channel/pc/${path}`, { ...place, ...fields })
  expect(error).toBe(0)
}

test('a menu belongs to the member who was clicked last, and stays closed once it was', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  const release = await platform.control.hold(CARD)
  await member(page, '汽水').click({ button: 'right' })
  await page.getByRole('menu').waitFor()
  await member(page, '夜里写诗').click({ button: 'right' })
  await item(page, '禁言').waitFor()
  await release()
  await item(page, '禁言').click()
  const dialog = page.getByRole('dialog', { name: '禁言' })
  await dialog.getByText('夜里写诗').waitFor()
  // Whoever was writing goes on, though the second click would meet the messages behind the dialog.
  await dialog.getByRole('button', { name: '取消' }).dblclick()
  await dialog.waitFor({ state: 'detached' })
  expect(await page.locator(':focus').getAttribute('aria-label')).toBe('消息')

  // The second click would meet the member who stands behind the menu.
  await member(page, '夜里写诗').click({ button: 'right' })
  await item(page, '@他').dblclick()
  await page.getByRole('menu').waitFor({ state: 'detached' })
  await expect(card(page).count()).resolves.toBe(0)

  const releaseNext = await platform.control.hold(CARD)
  await member(page, '汽水').click()
  await card(page).waitFor()
  await page.keyboard.press('Escape')
  const answered = page.waitForResponse((response) => response.url().includes(CARD))
  await releaseNext()
  await answered
  await expect(card(page).count()).resolves.toBe(0)
})

test('a menu is walked through by keyboard, also above a dialog', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await member(page, '夜里写诗').press('Shift+F10')
  // The pointer rests on one entry while the keyboard goes on to the next.
  await item(page, '@他').hover()
  await page.keyboard.press('ArrowDown')
  const lit = await page
    .getByRole('menuitem')
    .evaluateAll((entries) =>
      entries
        .filter((entry) => getComputedStyle(entry).backgroundColor !== 'rgba(0, 0, 0, 0)')
        .map((entry) => [entry.textContent, entry === document.activeElement]),
    )
  expect(lit).toEqual([['私信', true]])
  await item(page, '添加身份组').focus()
  await page.keyboard.press('ArrowRight')
  const groups = page.getByRole('menu', { name: '添加身份组' }).getByRole('menuitemcheckbox')
  const firstChoice = await groups.evaluateAll((entries) => {
    const found = entries.find((entry) => entry.ariaDisabled !== 'true')
    return found === document.activeElement && found !== entries[0]
  })
  expect(firstChoice).toBe(true)
  await page.keyboard.press('Escape')

  await page.getByRole('button', { name: '邀请他人' }).first().click()
  await page.getByRole('dialog').waitFor()
  await page.getByText('夜里写诗').last().dispatchEvent('contextmenu')
  await item(page, '添加身份组').waitFor()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowUp')
  await expect(
    item(page, '@他').evaluate((entry) => entry === document.activeElement),
  ).resolves.toBe(true)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog').count()).resolves.toBe(1)
})

test('a manager bans a member and removes him from the list', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await member(page, '阿灶').click({ button: 'right' })
  await item(page, '禁言').click()
  // The many durations open over their field. Nothing is chosen by a press that lasts, or a double click.
  const duration = page.getByRole('combobox', { name: '时长' })
  await duration.hover()
  await page.mouse.down()
  await page.waitForTimeout(500)
  await page.mouse.up()
  await page.getByRole('option', { name: '永久' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('option', { name: '永久' }).waitFor({ state: 'detached' })
  await duration.dblclick()
  await page.getByRole('option', { name: '永久' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByText('禁言成功').waitFor()
  await member(page, '阿灶').click({ button: 'right' })
  await item(page, '解除禁言').waitFor()
  // Somebody else would stand beside the menu.
  await member(page, '汽水').hover()
  await page.mouse.wheel(0, 100)
  await page.getByRole('menu').waitFor({ state: 'detached' })
  await member(page, '阿灶').click({ button: 'right' })
  const count = async () => Number.parseInt(await page.getByText(/^\d+成员$/).innerText(), 10)
  const before = await count()
  await item(page, '移出频道').click()
  await agreeToLoss(page)
  await member(page, '阿灶').waitFor({ state: 'detached' })
  await vi.waitFor(async () => expect(await count()).toBe(before - 1))
})

test('a name or picture opens a card, from which its member is mentioned', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await member(page, '林间小鹿').click()
  await card(page).getByText('林间小鹿').waitFor()
  await expect(card(page).getByRole('button', { name: '更多' }).count()).resolves.toBe(1)
  await expect(card(page).getByRole('button', { name: '@他' }).count()).resolves.toBe(0)

  await page.getByRole('main').getByRole('button', { name: '夜里写诗' }).last().click()
  await card(page).getByRole('button', { name: '@他' }).click()
  await page.getByRole('main').getByText('@夜里写诗').waitFor()
  await expect(card(page).count()).resolves.toBe(0)

  const hint = page.locator('[popover]:popover-open', { hasText: '林间小鹿' })
  await member(page, '林间小鹿').getByText('林间小鹿').hover()
  await hint.waitFor()
  await member(page, '夜里写诗').click({ button: 'right' })
  await item(page, '@他').waitFor()
  // Nor over the menu, where a card that closes lets the pointer down on a name.
  await member(page, '林间小鹿').getByText('林间小鹿').hover()
  await page.waitForTimeout(500)
  await expect(hint.count()).resolves.toBe(0)
})

test('a search marks both names of a member, and all of 300 are listed', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await page.getByPlaceholder('搜索昵称').fill('汽水')
  await member(page, '汽水（教新手）').getByText('Zerva昵称：夏天的汽水').waitFor()

  await enter(page, 7200001, 6100002)
  const store = await pageStore(page)
  const rows = members(page).getByRole('region', { name: '成员' })
  await rows.waitFor()
  await vi.waitFor(async () => {
    await rows.evaluate((element) => element.scrollTo(0, element.scrollHeight))
    const { dataSource, loadingMoreStatus } = await store.evaluate(
      ({ getState }) => getState().memberListStore,
    )
    const listed = Object.values(dataSource as Record<string, { hashUid: string }[]>).flat()
    expect(loadingMoreStatus).toBe(2)
    expect(listed).toHaveLength(300)
    expect(new Set(listed.map(({ hashUid }) => hashUid)).size).toBe(300)
  })
  // Those whom the reader passes have none, until he stops.
  await rows.evaluate((element) => element.scrollTo(0, 0))
  await rows.locator('img').first().waitFor()
})

test('members that were hidden stay so in the next room, until one comes from a conversation', async ({
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await page.getByRole('main').getByRole('button', { name: '成员列表' }).click()
  await enter(page, 7100003)
  await expect.poll(() => members(page).getAttribute('data-shown')).toBe('false')
  const isBesideChat = await members(page)
    .getByRole('button')
    .evaluate((handle) => {
      const chat = document.getElementById('MessageList')?.getBoundingClientRect()
      return chat && chat.right <= handle.getBoundingClientRect().left
    })
  expect(isBesideChat).toBe(true)
  await page.reload()
  await expect.poll(() => members(page).getAttribute('data-shown')).toBe('false')
  await enter(page, 7100004)
  await enter(page, HALL)
  await expect.poll(() => members(page).getAttribute('data-shown')).toBe('true')
})

test('the notices of a group are switched with one request', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  await page.getByRole('button', { name: '日常', exact: true }).click({ button: 'right' })
  await item(page, '消息通知').hover()
  const switches = () => platform.requests('/japi/channel/pc/second/notify/set')
  const before = (await switches()).length
  await item(page, '不接收通知').click()
  await vi.waitFor(async () => {
    expect((await switches()).slice(before).map(({ method }) => method)).toContain('POST')
  })

  const room = page.getByRole('button', { name: '约局' })
  await room.click({ button: 'right' })
  await item(page, '消息标记为已读').waitFor()
  // The next right click opens its own menu at once.
  await page.getByRole('button', { name: '管理室' }).click({ button: 'right' })
  await item(page, '消息标记为已读').waitFor()
})

test('a room that is marked as read leads to no new messages any more', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HALL)
  const texts = Array.from({ length: 40 }, () => ({ uid: ye, text: '有人吗' }))
  await platform.control.postMessages(7100003, texts)
  await enter(page, 7100003)
  const missed = page.getByRole('button', { name: /条新消息$/ })
  await missed.waitFor()
  await page.getByRole('button', { name: '约局' }).click({ button: 'right' })
  await item(page, '消息标记为已读').click()
  await missed.waitFor({ state: 'detached' })
})

test('a double click on a live room opens one page', async ({ app, platform, signIn }) => {
  const page = await signIn(lin)
  await enter(page, 7100022)
  const opened = () => app.host(({ standIn }) => [...standIn.opened])
  await page.getByText('今晚通宵桌游马拉松').first().dblclick()
  // What the second click had opened would come before the next room, which has to wait for a second.
  await vi.waitFor(async () => {
    await page.getByText('新手教学局').first().click()
    expect((await opened()).at(-1)).toMatch(/890002$/)
  })
  expect((await opened()).filter((address) => address.endsWith('/890001'))).toHaveLength(1)
  // The others are asked for once somebody scrolls.
  const pages = await platform.requests('/gapi/rkc/directory/liveChannel')
  expect(new Set(pages.map(({ path }) => path)).size).toBe(1)
})

test('a banned member hears why, appeals in 小黑屋 and writes again when it is over', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(ye)
  await enter(page, HALL)
  // What tells of a ban comes once the page has nothing else to do.
  await page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => name.includes('/Dialogs')),
  )
  await asOwner(platform, 'identityGroup/member/ban', { reason: 6, timePeriod: 60 })
  const notice = page.getByRole('dialog')
  await notice.getByText('你在当前频道已被禁言').waitFor()
  await notice.getByText('禁言时长： 1分钟').waitFor()
  await page.getByText('你没有权限在该子频道内发言').waitFor()
  await notice.getByRole('button', { name: '去申诉' }).click()
  await title(page, '小黑屋').waitFor()
  await page.getByRole('textbox', { name: '消息' }).click()
  await page.keyboard.type('我错了')
  await page.getByRole('button', { name: '发送' }).click()
  await page.getByRole('main').getByText('我错了').waitFor()

  await enter(page, HALL)
  await page.getByText('你没有权限在该子频道内发言').waitFor()
  await asOwner(platform, 'identityGroup/member/ban/remove', {})
  await page.getByText('你没有权限在该子频道内发言').waitFor({ state: 'detached' })
})

test('after some decisions all other applications still come', async ({ signIn }) => {
  const page = await signIn(admin)
  await go(page, '6200013')
  await page.getByRole('button', { name: '频道新人验证' }).click()
  const dialog = page.getByRole('dialog')
  for (const left of [44, 43, 42, 41, 40]) {
    await dialog.getByRole('button', { name: '通过' }).first().click()
    await dialog.getByText(`待处理(${left})`).waitFor()
  }
  const { x = 0, y = 0 } =
    (await dialog.getByRole('button', { name: '通过' }).first().boundingBox()) ?? {}
  await page.mouse.click(x + 9, y + 9)
  await dialog.getByText('待处理(39)').waitFor()
  // The rest of a double click, which meets the next card.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  const applications = dialog.getByRole('article')
  await vi.waitFor(async () => {
    await applications.last().scrollIntoViewIfNeeded()
    await expect(applications.count()).resolves.toBe(39)
  })
  await dialog.getByRole('button', { name: '拒绝' }).first().dblclick()
  await dialog.getByRole('button', { name: '确认' }).click()
  await dialog.getByText('待处理(38)').waitFor()
})

test('visitors get no menu and no card', async ({ platform, signIn }) => {
  const page = await signIn(visitor)
  await enter(page, HALL)
  const requests = async () => (await platform.requests(CARD)).length
  const before = await requests()
  await member(page, '夜里写诗').click()
  await member(page, '夜里写诗').click({ button: 'right' })
  await page.getByRole('button', { name: '约局' }).click({ button: 'right' })
  await expect(page.getByRole('menu').count()).resolves.toBe(0)
  await expect(requests()).resolves.toBe(before)
})
