import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { messageIdOf } from '../local/platform/im/ids'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { go } from './harness/go'
import type { Platform } from './harness/platform'
import { signIn } from './harness/sign-in'
import { test as base } from './harness/test'

const CHANNEL = 6100001
const NOTICES = 7100001
const HALL = 7100002
const MEETING = 7100003
const OFFICE = 7100006
const SILENT = 7100008

/** One page for them all: each begins by entering another room than the last one left open. */
const test = base.extend('page', { scope: 'file' }, ({ app, platform }) =>
  signIn(app, platform, lin),
)

async function enterRoom(page: Page, room: number) {
  await go(page, `${CHANNEL}/${room}`)
  await page.locator('#MessageList').waitFor()
}

/** The sequences of all rows, as they stand in the list. */
const sequencesIn = (page: Page) =>
  page
    .locator('#MessageList [id^="seq-"]')
    .evaluateAll((rows) => rows.map(({ id }) => Number(id.slice('seq-'.length))))

/** Waits until the room's newest message is this one, and gives its sequence. */
async function newest(page: Page, text: string): Promise<number> {
  await page.locator('#MessageList [data-id]').last().getByText(text, { exact: true }).waitFor()
  return (await sequencesIn(page)).at(-1) ?? 0
}

/** Pixels from the end of the list. */
const distance = (page: Page) =>
  page
    .locator('#MessageList')
    .evaluate((list) => list.scrollHeight - list.scrollTop - list.clientHeight)

const write = (platform: Platform, room: number, texts: string[], customData = {}) =>
  platform.control.postMessages(
    room,
    texts.map((text) => ({ uid: ye, text, customData })),
  )

const react = (platform: Platform, room: number, msgSeq: number) =>
  platform.control.notify({ firstChannelId: CHANNEL }, EnumBizType.MsgEmojiNew, {
    firstChannelId: CHANNEL,
    secondChannelId: room,
    msgSeq,
    emHasClick: [{ declareEmoticonId: 1, declareEmoticonContent: '点赞', count: 1 }],
  })

const texts = (count: number) => Array.from({ length: count }, (_, place) => `第${place + 1}条`)

test('a room opens at its newest message and stays there', async ({ platform, page }) => {
  await enterRoom(page, MEETING)
  const last = await newest(page, '算我一个，我可能晚到十分钟。')
  expect(await distance(page)).toBeLessThan(1)

  await write(platform, MEETING, texts(10))
  expect(await newest(page, '第10条')).toBe(last + 10)
  expect(await distance(page)).toBeLessThan(1)
  const row = page.locator(`#seq-${last + 10}`)
  expect(await row.getAttribute('data-id')).toBe(messageIdOf(MEETING, last + 10))
  expect(await row.getAttribute('data-time')).toMatch(/^\d\d:\d\d:\d\d$/)
  // Nothing leads to the message that was new before: it is in view.
  const hint = page.getByRole('button', { name: /条新消息$/ })
  await vi.waitFor(async () => expect(await hint.count()).toBe(0))

  await enterRoom(page, HALL)
  await vi.waitFor(async () => expect(await sequencesIn(page)).toEqual([1, 2, 3, 4, 5]))
  expect(await page.locator('#MessageList').getByRole('status').count()).toBe(0)
})

test('a room that is being entered has its title, and shows that its members come', async ({
  platform,
  page,
}) => {
  await enterRoom(page, HALL)
  const enter = await platform.control.hold('/japi/channel/pc/v3/second/permission')
  await go(page, `${CHANNEL}/${MEETING}`)
  const room = page.getByRole('main')
  await room.getByRole('heading', { name: '约局' }).waitFor()
  expect(await page.locator('#MessageList').count()).toBe(0)
  expect(await room.locator('[inert] [aria-label="成员列表"]').count()).toBe(1)
  await page.getByRole('complementary', { name: '成员列表' }).getByRole('status').waitFor()
  await enter()
  await page.locator('#MessageList').waitFor()
})

test('a room where nobody has written says so, once that is known', async ({ platform, page }) => {
  await enterRoom(page, HALL)
  await newest(page, '哈哈哈放心了，周六见！')
  await platform.control.failWithError('/local/im/history', 500, '服务异常', 2)
  await enterRoom(page, SILENT)
  await page.locator('#MessageList:has([role=status]):not(:has-text("暂无内容"))').waitFor()
  const nothing = page.locator('#MessageList').getByText('暂无内容')
  await nothing.waitFor()
  await write(platform, SILENT, ['第一个'])
  await newest(page, '第一个')
  expect(await nothing.count()).toBe(0)
})

test('what comes moves nothing that is being read, and can all be read afterwards', async ({
  platform,
  page,
}) => {
  // Long texts fold once they are drawn, and give the next message a header.
  const long = '想来的说一声。'.repeat(100)
  await write(platform, MEETING, [...texts(20), '一句', long, '两句', long, long, ...texts(20)])
  await enterRoom(page, MEETING)
  await page.locator('#MessageList [data-id]').first().waitFor()
  const list = page.locator('#MessageList')
  // Older pages come in at the very top, where the browser itself keeps nothing in place.
  const first = await list.evaluate(async (list) => {
    const frame = () => new Promise(requestAnimationFrame)
    const [row] = list.querySelectorAll('[data-id]')
    if (!row) throw new Error('There is no row')
    list.scrollTop = 0
    await frame()
    const { top } = row.getBoundingClientRect()
    const moves: number[] = []
    while (list.querySelector('[data-id]') === row) {
      await frame()
      moves.push(Math.abs(row.getBoundingClientRect().top - top))
    }
    for (let count = 0; count < 10; count++) {
      await frame()
      moves.push(Math.abs(row.getBoundingClientRect().top - top))
    }
    return { id: row.id, moved: Math.max(...moves) }
  })
  expect(first.moved).toBeLessThan(1)

  const before = await page.locator(`#${first.id}`).boundingBox()
  await write(platform, MEETING, texts(200))
  await page.waitForFunction(
    () => !document.querySelector('#MessageList > :last-child')?.querySelector('[data-id]'),
  )
  expect(await page.locator(`#${first.id}`).boundingBox()).toEqual(before)

  // What grows half-hidden grows upwards.
  const hidden = list.locator('[data-id]', { hasText: long }).first()
  const read = hidden.locator('xpath=following-sibling::*[1]')
  const sequence = await hidden.evaluate((row) => {
    row.scrollIntoView()
    row.closest('#MessageList')?.scrollBy(0, 100)
    return Number(row.id.slice('seq-'.length))
  })
  const place = await read.boundingBox()
  await react(platform, MEETING, sequence)
  await hidden.locator('[aria-pressed]').waitFor()
  expect(await read.boundingBox()).toEqual(place)

  const seen = new Set<number>()
  await vi.waitFor(
    async () => {
      for (const sequence of await sequencesIn(page)) seen.add(sequence)
      await list.evaluate((list) => list.scrollBy(0, 700))
      expect(await page.getByText('第200条', { exact: true }).count()).toBe(1)
    },
    { timeout: 30_000 },
  )
  for (const sequence of await sequencesIn(page)) seen.add(sequence)
  const [start = 0, end = 0] = [Math.min(...seen), Math.max(...seen)]
  expect(seen.size).toBe(end - start + 1)
  expect(await list.locator('[id^="seq-"]').count()).toBeLessThanOrEqual(100)
})

test('a long text that folds stays in view, and a turn of the wheel ends the following', async ({
  platform,
  page,
}) => {
  await enterRoom(page, NOTICES)
  await write(platform, NOTICES, ['想来的说一声。'.repeat(850)])
  const list = page.locator('#MessageList')
  const row = list.locator('[data-id]', { hasText: '想来的说一声。' })
  const place = async () => {
    const [inner, outer] = [await row.boundingBox(), await list.boundingBox()]
    return { top: (inner?.y ?? 0) - (outer?.y ?? 0), height: inner?.height ?? 0 }
  }
  // The newest text is read from its beginning, and then followed again.
  await row.getByRole('button', { name: '展开' }).waitFor()
  const { top } = await place()
  await row.getByRole('button', { name: '展开' }).click()
  await vi.waitFor(async () => expect((await place()).height).toBeGreaterThan(1000))
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))
  expect((await place()).top).toBe(top)
  // Nor does he scroll to close it.
  await row.getByRole('button', { name: '收起' }).dispatchEvent('click')
  await write(platform, NOTICES, texts(40))
  await newest(page, '第40条')
  expect(await distance(page)).toBeLessThan(1)
  expect(await page.getByText('条新消息').count()).toBe(0)

  await row.getByRole('button', { name: '展开' }).click()
  await row.getByRole('button', { name: '收起' }).scrollIntoViewIfNeeded()
  expect((await place()).top).toBeLessThan(-1000)
  await row.getByRole('button', { name: '收起' }).click()
  await vi.waitFor(async () => expect((await place()).top).toBeGreaterThanOrEqual(0))

  await row.getByRole('button', { name: '展开' }).click()
  await list.evaluate((list) => list.scrollBy(0, 1000))
  await vi.waitFor(async () => expect((await place()).top).toBeLessThan(-500))
  // As the window's size changes.
  await page.evaluate(() => window.dispatchEvent(new Event('resize')))
  await vi.waitFor(async () => expect((await place()).height).toBeLessThan(300))
  await vi.waitFor(async () => expect((await place()).top).toBeGreaterThanOrEqual(0))

  await list.evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await vi.waitFor(async () => expect(await distance(page)).toBeLessThan(1))
  await list.hover()
  await page.mouse.wheel(0, -3)
  await vi.waitFor(async () => expect(await distance(page)).toBe(3))
  await write(platform, NOTICES, ['下一条'])
  await list.getByText('下一条').waitFor({ state: 'attached' })
  expect(await distance(page)).toBeGreaterThan(3)
})

test('neither a header above what is read nor a reaction to a long text moves it', async ({
  platform,
  page,
}) => {
  await enterRoom(page, SILENT)
  await write(platform, SILENT, [...texts(20), '想来的说一声。'.repeat(850), ...texts(40)])
  await newest(page, '第40条')
  const list = page.locator('#MessageList')
  const long = list.locator('[data-id]', { hasText: '想来的说一声。' })
  const read = list.getByText('第10条', { exact: true }).first()
  const sequence = await read.evaluate((text) => {
    const row = text.closest('[data-id]')
    row?.scrollIntoView()
    return Number(row?.id.slice('seq-'.length))
  })
  const place = await read.boundingBox()
  await platform.control.revokeMessage(messageIdOf(SILENT, sequence - 1), ye)
  await list.locator(`#seq-${sequence} time`).waitFor()
  expect(await read.boundingBox()).toEqual(place)

  await long.getByRole('button', { name: '展开' }).click()
  await long.getByRole('button', { name: '收起' }).evaluate((end) => {
    end.scrollIntoView({ block: 'center' })
  })
  const top = async () => (await long.boundingBox())?.y
  const before = await top()
  await react(platform, SILENT, sequence + 11)
  await long.locator('[aria-pressed]').waitFor()
  expect(await top()).toBe(before)
})

test('lines tell who came, pinned and withdrew', async ({ platform, page }) => {
  await enterRoom(page, OFFICE)
  const { postMessages, revokeMessage } = platform.control
  const tell = (bizType: number, data: object) =>
    postMessages(OFFICE, [{ uid: lin, data: { bizType, data } }])
  await tell(EnumBizType.FreshmanWelcome, { nickname: '新来的' })
  await tell(EnumBizType.TopMessage, { nickname: '林间小鹿', currentMsgSeq: 1 })
  await postMessages(OFFICE, [
    { uid: lin, text: '一' },
    { uid: xia, text: '二' },
    { uid: xia, text: '三' },
  ])
  const last = await newest(page, '三')
  await revokeMessage(messageIdOf(OFFICE, last - 2), lin)
  await revokeMessage(messageIdOf(OFFICE, last - 1), xia)
  await revokeMessage(messageIdOf(OFFICE, last), lin)
  const line = (sequence: number) => page.locator(`#seq-${sequence}`).innerText()
  await vi.waitFor(async () => expect(await line(last)).toBe('你撤回了1条消息'))
  expect(await line(last - 1)).toBe('夏天的汽水撤回了1条消息')
  expect(await line(last - 2)).toBe('你撤回了1条消息')
  expect(await line(last - 3)).toBe('管理员 林间小鹿 添加了一条置顶')
  expect(await line(last - 4)).toBe('新来的 来了')
})

test('a quote leads to its message, wherever that is', async ({ platform, page }) => {
  await enterRoom(page, MEETING)
  const messageReply = { seq: 40, summary: '那句话', nickName: '夏天的汽水', msgType: 1 }
  await write(platform, MEETING, ['还记得这个吗'], { messageReply })
  await page.getByRole('button', { name: '夏天的汽水: 那句话' }).click()
  await page.locator('#seq-40.ani-sparkle').waitFor()
  const { y = 0 } = (await page.locator('#seq-40').boundingBox()) ?? {}
  expect(y).toBeGreaterThan(200)
  expect(y).toBeLessThan(600)
})

test('the newest choice of room wins, and a page that fails comes later', async ({
  platform,
  page,
}) => {
  for (const room of [HALL, MEETING, OFFICE, MEETING, HALL]) {
    await go(page, `${CHANNEL}/${room}`)
  }
  await newest(page, '哈哈哈放心了，周六见！')
  expect(await sequencesIn(page)).toEqual([1, 2, 3, 4, 5])

  await platform.control.failWithError('/local/im/history', 500, '服务异常', 2)
  await enterRoom(page, OFFICE)
  await page.locator('#MessageList').getByRole('status').waitFor()
  await page.getByText('没问题，八点前到。').waitFor()
})

test('notices of a room are switched in its title', async ({ page }) => {
  await enterRoom(page, HALL)
  const [off, on] = ['点击关闭消息通知', '点击开启消息通知'].map((name) =>
    page.getByRole('button', { name }),
  )
  if (!off || !on) return
  if (await on.isVisible()) await on.click()
  await off.click()
  await page.getByText('消息通知已关闭').waitFor()
  await page.mouse.move(0, 0)
  await on.hover()
  await page.getByText('点击开启消息通知').waitFor()
})

test('overnight the messages of today become those of yesterday', async ({ platform, page }) => {
  await enterRoom(page, SILENT)
  await platform.control.postMessages(SILENT, [{ uid: xia, text: '晚安' }])
  const row = page.locator('#MessageList [data-id]', { hasText: '晚安' })
  await row.getByText(/^今天/).waitFor()
  await page.evaluate(async () => {
    const { Date: Today } = globalThis
    const tomorrow = () => Today.now() + 24 * 60 * 60 * 1000
    globalThis.Date = new Proxy(Today, {
      construct: (_today, [moment = tomorrow()]) => new Today(moment),
    })
    document.dispatchEvent(new Event('visibilitychange'))
    await new Promise(requestAnimationFrame)
    globalThis.Date = Today
  })
  await row.getByText(/^昨天/).waitFor()
})
