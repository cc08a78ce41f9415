import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia, ye } from '../local/platform/seeds/people'
import type { Application } from './harness/application'
import { test } from './harness/test'

const CHANNEL = 6100001
const HALL = 7100002
const PHOTOS = [6100002, 7200001] as const
const ADD = '/japi/channel/pc/reaction/new/declareEmoticon/opt/add'

async function enterRoom(page: Page, room: number = HALL, channel: number = CHANNEL) {
  await page.evaluate((path) => {
    location.hash = path
  }, `#/channel/${channel}/${room}`)
  await page.locator(`#MessageList [data-id^="${room}"]`).first().waitFor()
}

const enterAs = async (app: Application) => {
  const page = await app.window('mainWindow')
  await enterRoom(page)
  return page
}

const row = (page: Page, sequence: number) => page.locator(`#seq-${sequence}`)

/** The entries of the menu that a right click opens. */
async function openMenu(page: Page, sequence: number): Promise<string[]> {
  await page.keyboard.press('Escape')
  await row(page, sequence).click({ button: 'right', position: { x: 600, y: 8 } })
  return page.getByRole('menuitem').allInnerTexts()
}

async function choose(page: Page, sequence: number, label: string) {
  await openMenu(page, sequence)
  await page.getByRole('menuitem', { name: label, exact: true }).click()
}

async function react(page: Page, sequence: number, name: string) {
  await choose(page, sequence, '表态')
  await page.getByRole('dialog', { name: '选择表态' }).getByTitle(name).last().click()
}

async function write(page: Page, text: string): Promise<number> {
  await page.getByRole('textbox', { name: '消息' }).click()
  await page.keyboard.type(text)
  await page.keyboard.press('Enter')
  const sent = page.locator('#MessageList [id^="seq-"]:not(#seq-0)', { hasText: text }).last()
  return Number((await sent.getAttribute('id'))?.slice('seq-'.length))
}

test('a message offers what its reader may do with it', async ({ signIn }) => {
  const page = await signIn(ye)
  await enterRoom(page)
  expect(await openMenu(page, 5)).toEqual(['表态', '回复', '撤回', '复制'])
  expect(await openMenu(page, 4)).toEqual(['表态', '回复', '复制', '举报'])
  await page.keyboard.press('Escape')
  await row(page, 4).hover()
  await page.getByRole('toolbar').getByRole('button', { name: '更多' }).click()
  expect(await page.getByRole('menuitem').allInnerTexts()).toEqual(['复制', '举报'])
})

test('a message that is taken back leaves every quote, and an old one stays', async ({
  signIn,
  start,
}) => {
  const page = await signIn(ye)
  await enterRoom(page)
  const reader = await enterAs(await start({ uid: lin }))
  const sequence = await write(page, '我先到了')
  await choose(page, sequence, '回复')
  const ownReply = await write(page, '在门口等')
  await choose(reader, sequence, '回复')
  const reply = await write(reader, '马上来')

  await choose(page, sequence, '撤回')
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('撤回成功').waitFor()
  await vi.waitFor(async () =>
    expect(await row(reader, sequence).innerText()).toBe('夜里写诗撤回了1条消息'),
  )
  expect(await row(page, sequence).innerText()).toBe('你撤回了1条消息')
  for (const each of [page, reader]) {
    for (const quoting of [ownReply, reply]) {
      await row(each, quoting).getByText('原消息被撤回').waitFor()
    }
  }

  await choose(page, 5, '撤回')
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('该条消息已超过1分钟，无法撤回').waitFor()
  await row(page, 5).getByText('哈哈哈放心了，周六见！').waitFor()
})

test('two who react in the same way at once count as two', async ({ platform, signIn, start }) => {
  const page = await signIn(xia)
  await enterRoom(page)
  const other = await enterAs(await start({ uid: lin }))
  await platform.control.delay(ADD, 1000)
  await react(other, 4, '火')
  await react(page, 4, '火')
  const chips = [page, other].map((each) => row(each, 4).getByTitle('火'))
  const answered = page.waitForResponse((response) => response.url().includes(ADD))
  await Promise.all([answered, ...chips.map((chip) => chip.getByText('2').waitFor())])
  for (const chip of chips) expect(await chip.getAttribute('aria-pressed')).toBe('true')

  const later = await signIn(xia)
  await enterRoom(later)
  const chip = row(later, 4).getByTitle('火')
  await chip.getByText('2').waitFor()
  await chip.click()
  for (const each of [chip, ...chips.slice(1)]) await each.getByText('1').waitFor()
})

test('a message takes so many reactions, and a refused one leaves nothing', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(xia)
  await enterRoom(page)
  await react(page, 3, '火')
  await page.getByText('你的表态数量已达上限').waitFor()
  const chips = await row(page, 3).innerText()
  await platform.control.failWithError(ADD, 500, '服务器开小差了')
  await react(page, 1, '火')
  await page.getByText('服务器开小差了').waitFor()
  expect(await row(page, 1).getByTitle('火').count()).toBe(0)
  expect(await row(page, 3).innerText()).toBe(chips)

  await choose(page, 2, '查看表态')
  await page.getByRole('tab', { name: '点赞' }).waitFor()
  await page.getByRole('dialog').getByText('林间小鹿').waitFor()
})

test('a pin shows everywhere, and its message can be unpinned', async ({ signIn, start }) => {
  const page = await signIn(lin)
  await enterRoom(page)
  const reader = await enterAs(await start({ uid: ye }))
  await choose(page, 4, '置顶')
  await page.getByText('确定要设为置顶吗？').waitFor()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('发布置顶成功').waitFor()
  for (const each of [page, reader]) {
    await each.locator('#MessageList').getByText('添加了一条置顶').waitFor()
    await each.getByText('置顶', { exact: true }).waitFor()
  }
  expect(await openMenu(page, 4)).toContain('取消置顶')
})

test('a report has a reason', async ({ platform, signIn }) => {
  const page = await signIn(ye)
  await enterRoom(page)
  await choose(page, 4, '举报')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('请选择举报理由').waitFor()
  expect(await platform.control.reports()).toEqual([])
  await page.getByLabel('威胁辱骂').check()
  await page.getByLabel('广告骚扰').check()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('举报成功').waitFor()
  const report = { uid: ye, subChannelId: HALL, sequence: 4, reasonType: 13, reason: '' }
  expect(await platform.control.reports()).toEqual([report])
})

test('a picture of a chat becomes a sticker', async ({ signIn }) => {
  const page = await signIn(lin)
  const [channel, room] = PHOTOS
  await enterRoom(page, room, channel)
  const picture = page.locator('#MessageList [id^="seq-"]:has([aria-label="查看图片"])').first()
  await choose(page, Number((await picture.getAttribute('id'))?.slice('seq-'.length)), '添加为表情')
  await page.getByText('添加表情成功').waitFor()
  await page.getByRole('button', { name: '表情', exact: true }).click()
  await page.getByRole('tab', { name: '已添加的表情' }).click()
  const own = page.getByRole('dialog', { name: '表情' }).getByRole('button', { name: '发送表情' })
  await vi.waitFor(async () => expect(await own.count()).toBe(3))
})
