import dayjs from 'dayjs'
import type { Locator, Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { admin, lin, xia, ye } from '../local/platform/seeds/people'
import { signedInClient } from '../local/platform/web-api-client'
import { agreeToLoss } from './harness/agree-to-loss'
import { openForDebugging, view } from './harness/debug-views'
import { go } from './harness/go'
import { test } from './harness/test'

const HOME = 6100001
const HALL = 7100002
/** Of another channel. */
const LINKED = 7200004
const MEETINGS = 7100003
const PC = '/japi/channel/pc'
const LIVE_ROOM = `${PC}/common/room/info`

interface ListedGroup {
  groupId: number
  groupName: string
  groupType: number
}

async function enter(page: Page, channel: number, room: number) {
  await go(page, `${channel}/${room}`)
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

test('groups are created, changed and deleted; their rooms stay', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  const group = (name: string) => page.getByRole('button', { name, exact: true })
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  await page.getByRole('menuitem', { name: '创建分组' }).click()
  await dialog(page).getByPlaceholder('请输入分组名称').fill('  ')
  await page.keyboard.press('Enter')
  await page.getByText('请输入分组名称').first().waitFor()
  await page.keyboard.type('夏令营')
  const pick = async (kind: string) => {
    // Its arrow.
    await dialog(page).locator('[role=combobox] + svg').click()
    await page.getByRole('option', { name: kind }).click()
  }
  await pick('归档分组')
  await button(page, '创建').click()
  await page.getByText('创建分组成功').waitFor()

  await scroll(page, 'end')
  await choose(group('夏令营'), '修改分组')
  expect(await dialog(page).getByRole('combobox').inputValue()).toBe('归档分组')
  // Another manager's change is not undone, though it isn't known here yet: nor by what is taken back.
  for (const kind of ['普通分组', '归档分组']) await pick(kind)
  const other = await signedInClient(platform.addresses, admin)
  const groups = async () => {
    const path = `${PC}/group/rank/list`
    const params = { firstChannelId: HOME }
    const { data } = await other.http.get<{ groupList: ListedGroup[] }>(path, { params })
    return data?.groupList ?? []
  }
  const made = (await groups()).find(({ groupName }) => groupName === '夏令营')
  await other.http.post(`${PC}/group/edit`, { firstChannelId: HOME, ...made, groupType: 1 })
  await dialog(page).getByPlaceholder('请输入分组名称').fill('冬令营')
  await button(page, '修改').click()
  await page.getByText('修改分组成功').waitFor()
  await group('冬令营').waitFor()
  expect(await groups()).toContainEqual({ ...made, groupName: '冬令营', groupType: 1 })

  await choose(group('攻略'), '删除分组')
  await agreeToLoss(page, '确定')
  await page.getByText('删除分组成功').waitFor()
  await group('攻略').waitFor({ state: 'detached' })
  await scroll(page, 'top')
  await vi.waitFor(async () =>
    expect(await page.getByLabel('子频道列表').innerText()).toMatch(/规则答疑.*新人必看/s),
  )
  await choose(page.getByRole('button', { name: '临时桌' }), '删除子频道')
  await agreeToLoss(page, '确定')
  await page.getByText('删除成功').waitFor()
  await page.getByRole('button', { name: '临时桌' }).waitFor({ state: 'detached' })
})

const row = (page: Page, name: string) =>
  page.getByLabel('子频道列表').getByText(name, { exact: true })

async function create(page: Page, kind: string) {
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  await page.getByRole('menuitem', { name: '创建子频道' }).click()
  await dialog(page).getByRole('tab', { name: kind }).click()
}

async function finish(page: Page) {
  await button(page, '保存').click()
  await dialog(page).waitFor({ state: 'detached' })
}

test('new rooms stand in the side bar of everybody who has the channel open', async ({
  platform,
  signIn,
  meet,
}) => {
  const reader = await meet(ye)
  const page = await signIn(lin)
  await Promise.all([enter(page, HOME, HALL), enter(reader, HOME, HALL)])
  await create(page, '语音子频道')
  await dialog(page).getByPlaceholder('请输入子频道名称').fill('四号桌')
  await button(page, '谁可以文字聊天 全部').click()
  const audience = page.getByRole('dialog', { name: '谁可以文字聊天' })
  await audience.getByText('身份组用户').click()
  await audience.getByText('周六常客').click()
  await audience.getByRole('button', { name: '保存' }).click()
  await dialog(page)
    .getByRole('button', { name: /^谁可以文字聊天 频道主,.*,周六常客$/ })
    .waitFor()
  await dialog(page).getByPlaceholder('请输入子频道名称').press('Enter')
  await page.getByText('创建成功！').waitFor()
  await row(reader, '四号桌').waitFor()

  await create(page, '直播间频道')
  await button(page, '保存').click()
  await page.getByText('请确定直播间号').waitFor()
  const number = dialog(page).getByPlaceholder('请输入直播间号')
  const name = dialog(page).getByPlaceholder('请输入子频道名称')
  const answerLate = async (ask: () => Promise<void>, meanwhile: () => Promise<void>) => {
    const answer = await platform.control.hold(LIVE_ROOM)
    await ask()
    await meanwhile()
    const isAnswered = page.waitForResponse(`**${LIVE_ROOM}**`)
    await answer()
    await isAnswered
  }
  await number.fill('880007')
  await answerLate(
    () => button(page, '确定').click(),
    () => number.fill('880005'),
  )
  expect(await number.isEnabled()).toBe(true)
  await answerLate(
    () => name.click(),
    () => name.fill('晚播'),
  )
  await button(page, '修改').click()
  expect(await name.inputValue()).toBe('晚播')
  await button(page, '确定').click()
  await vi.waitFor(async () => expect(await name.inputValue()).toBe('星河的直播间'))
  const top = dialog(page).getByRole('switch', { name: '顶部展示' })
  await top.click()
  const end = dialog(page).getByRole('textbox', { name: '顶部展示生效期' })
  await end.fill('2099年01月01日')
  await button(page, '保存').click()
  await page.getByText('生效时长最长30天').waitFor()
  await button(page, '保存').click()
  await end.fill(dayjs().add(2, 'day').format('YYYY年MM月DD日'))
  await finish(page)

  await create(page, '直播间频道')
  await dialog(page).getByText('多个直播间').click()
  await top.click()
  await dialog(page).getByPlaceholder('选择二级分区').click()
  await page.getByRole('option').first().click()
  await button(page, '清除').click()
  expect(await top.isChecked()).toBe(false)
  await dialog(page)
    .getByPlaceholder(/用英文逗号分隔/)
    .fill('890001,890005')
  await name.fill('两个直播间')
  await finish(page)
  const posts = await platform.requests('/japi/channel/pc/second/config/add')
  expect(posts.filter(({ method }) => method === 'POST')).toHaveLength(3)
  await row(page, '两个直播间').waitFor()
})

test('settings wait for their answer, and take a room away from whoever may not see it', async ({
  platform,
  signIn,
  meet,
}) => {
  const reader = await meet(ye)
  const page = await signIn(lin)
  await Promise.all([enter(page, HOME, HALL), enter(reader, HOME, HALL)])
  await row(reader, '约局').waitFor()
  await platform.control.failWithStatus('/japi/channel/pc/v3/second/querySecondInfo', 503)
  await choose(page.getByRole('button', { name: '约局' }), '子频道设置')
  await dialog(page).getByRole('heading', { name: '子频道设置' }).waitFor()
  await page.getByText('网络错误，请稍后再试~').waitFor()
  expect(await button(page, '保存').count()).toBe(0)
  await dialog(page).getByText('身份组用户').first().click()
  // What is tried and taken back changes nothing.
  const quiet = dialog(page).getByRole('switch', { name: '消息免打扰' })
  for (const _ of ['tried', 'taken back']) await quiet.click()
  const password = dialog(page).getByPlaceholder('请输入6位以内的数字')
  for (const typed of ['12', '']) await password.fill(typed)
  const other = await signedInClient(platform.addresses, admin)
  const place = { firstChannelId: HOME, secondChannelId: MEETINGS }
  await other.http.post(`${PC}/second/config/edit`, { ...place, password: '1234' })
  await platform.control.failWithStatus(`${PC}/second/config/edit`, 503)
  await button(page, '保存').click()
  await expect.poll(() => password.inputValue()).toBe('1234')
  await button(page, '保存').click()
  await page.getByText('修改成功').waitFor()
  await row(reader, '约局').waitFor({ state: 'detached' })
  await row(page, '约局').waitFor()
  const settings = await other.http.get(`${PC}/second/config/info`, { params: place })
  expect(settings.data).toMatchObject({ password: '1234', notifyStatus: 0 })
})

test('a name that was saved without an answer can be taken back', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page.getByRole('button', { name: '约局' }), '子频道设置')
  const name = dialog(page).getByPlaceholder('请输入子频道名称')
  await name.fill('有问必答')
  await platform.control.cutAnswer(`${PC}/second/config/edit`)
  await button(page, '保存').click()
  await page.getByText('网络繁忙').waitFor()
  await dialog(page).getByRole('heading', { name: '有问必答' }).waitFor()
  await name.fill('约局')
  await button(page, '保存').click()
  await dialog(page).waitFor({ state: 'detached' })
  await row(page, '约局').waitFor()
})

test('a room that is linked in is changed where it belongs, and leads nobody there', async ({
  signIn,
}) => {
  const page = await signIn(xia)
  await enter(page, HOME, LINKED)
  const room = page.locator(`[data-sid="${LINKED}"]`)
  await room.hover()
  await room.getByRole('button', { name: '子频道设置' }).click()
  await dialog(page).getByPlaceholder('请输入子频道名称').fill('明室')
  await button(page, '保存').click()
  await page.getByText('修改成功').waitFor()
  await row(page, '明室').waitFor()

  for (const [choice, said] of [
    ['接收通知', '消息通知已打开'],
    ['不接收通知', '消息通知已关闭'],
  ] as const) {
    const told = page.waitForResponse(/notify\/fetchFirstConfig\?.*6100002/)
    await room.click({ button: 'right' })
    const notices = page.getByRole('menuitem', { name: '消息通知' })
    await notices.hover()
    const state = page.getByRole('menuitemradio', { name: choice, exact: true })
    await state.waitFor()
    // The way to it leads over the next entry and out of the menu, and takes its time there.
    await notices.evaluate(async (from) => {
      const next = from.parentElement?.nextElementSibling?.querySelector('button')
      for (const [place, relatedTarget] of [
        [from, next],
        [next, document.body],
      ]) {
        place?.dispatchEvent(new PointerEvent('pointerout', { bubbles: true, relatedTarget }))
      }
      await new Promise((resolve) => setTimeout(resolve, 400))
    })
    await state.click({ timeout: 1000 })
    await page.getByText(said).waitFor()
    await told
    await room.click({ button: 'right' })
    await page.getByRole('menuitem', { name: `消息通知 ${choice}`, exact: true }).waitFor()
    await page.keyboard.press('Escape')
  }

  await choose(room, '删除子频道')
  await button(page, '确定').click()
  await page.waitForURL(new RegExp(`/${HOME}/(?!${LINKED})\\d`))
})

test('a room of posts gathers what is posted on chosen topics', async ({ signIn }) => {
  const page = await signIn(lin)
  await openForDebugging(page, HOME, HALL)
  await page.locator('#MessageList').waitFor()
  const openSettings = () => view(page, 'roomSettings', { secondChannelId: 7100013 })
  const topics = (summary: string) => button(page, `通过话题 ${summary}`)
  await openSettings()
  await topics('#桌面晒一晒#').click()
  const picker = page.getByRole('dialog', { name: '通过话题' })
  await picker.getByPlaceholder('搜索话题').waitFor()
  await page.keyboard.type('书架')
  await picker.getByRole('checkbox', { name: '书架去哪儿' }).click()
  await picker.getByRole('button', { name: '保存' }).click()
  await topics('#桌面晒一晒#等 2 个').waitFor()
  await button(page, '保存').click()
  await page.getByText('修改成功').waitFor()
  await openSettings()
  await topics('#桌面晒一晒#等 2 个').waitFor()
})

test('no other date is saved than the one shown, which a reset takes back', async ({ signIn }) => {
  const page = await signIn(lin)
  await openForDebugging(page, HOME, HALL)
  await page.locator('#MessageList').waitFor()
  const openSettings = () => view(page, 'roomSettings', { secondChannelId: 7100016 })
  await openSettings()
  await dialog(page).getByRole('switch', { name: '顶部展示' }).click()
  const end = dialog(page).getByRole('textbox', { name: '顶部展示生效期' })
  const saved = await end.inputValue()
  await button(page, '保存').click()
  await dialog(page).waitFor({ state: 'detached' })

  await openSettings()
  await end.fill('2099年01月01日')
  await button(page, '保存').click()
  await page.getByText('生效时长最长30天').waitFor()
  await button(page, '重置').click()
  await expect.poll(() => end.inputValue()).toBe(saved)
})
