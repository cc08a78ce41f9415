import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { go } from './harness/go'
import { test } from './harness/test'

const HOME = 6100001
const MEETING = `${HOME}/7100003`
const SIGN_IN_ROOM = `${HOME}/7100010`
const QUESTIONS = `${HOME}/7100012`
const WALKS = 6100002
const SHOTS = `${WALKS}/7200001`

async function enter(page: Page, room: string) {
  await go(page, room)
  await page.locator('#MessageList [data-id]').first().waitFor()
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const bar = (page: Page) => page.locator('[data-pinned]')
const panel = (page: Page) => page.getByRole('region', { name: '置顶消息' })
const rowWith = (page: Page, text: string) =>
  page.locator('#MessageList [data-id]', { hasText: text }).last()

/** The row of this sequence lights up in the middle of the list. */
async function isLedTo(page: Page, text: string) {
  const row = page.locator('.ani-sparkle', { hasText: text })
  await row.waitFor()
  expect(await row.evaluate((row) => row.getBoundingClientRect().top)).toBeGreaterThan(150)
}

test('earlier pins come in pages and lead to their messages', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, MEETING)
  await button(page, '置顶消息').click()
  const rows = panel(page).locator('[data-id]')
  await vi.waitFor(async () => expect(await rows.count()).toBe(21))
  await rows.last().scrollIntoViewIfNeeded()
  await vi.waitFor(async () => expect(await rows.count()).toBe(26))
  const id = await rows.last().getAttribute('data-id')
  await rows.last().hover()
  await button(page, '定位到原文').click()
  await page.locator(`#MessageList .ani-sparkle[data-id="${id}"]`).waitFor()
  expect(await panel(page).count()).toBe(0)
})

test('a room shows its pin, also after the first one’s messages came late', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await platform.control.failWithError('/local/im/history', 500, '稍后再试')
  await enter(page, QUESTIONS)
  await enter(page, MEETING)
  await bar(page).waitFor()
})

test('an invitation becomes a card for who sends it and who reads it, and leads there', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const link = `${platform.addresses.main}/pages/channel-share?fid=${HOME}&sid=7100003`
  const card = page.getByRole('button', { name: '邀你加入：约局' })
  const follow = async () => {
    expect(await card.innerText()).toMatch(/来自：周末桌游小屋\s+去看看/)
    await card.click()
    await vi.waitFor(() => expect(page.url()).toContain(`#/channel/${MEETING}?source=9`))
  }
  await enter(page, SHOTS)
  await page.getByRole('textbox', { name: '消息' }).click()
  await page.keyboard.insertText(link)
  await page.keyboard.press('Enter')
  await follow()
  await platform.control.postMessages(7100003, [{ uid: ye, text: link }])
  await card.click()
  await page.getByText('您当前已在频道中').waitFor()
})

test('only pages of the platform learn who opens them from a card', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, SHOTS)
  const { main } = platform.addresses
  const offer = async (webUrl: string) => {
    const gameExchangeCard = { orderType: 1, openMode: 1, title: webUrl, goodsPrice: 150, webUrl }
    await platform.control.postMessages(7200001, [
      { uid: xia, text: '看看这个', customData: { gameExchangeCard } },
    ])
    const card = page.getByRole('button', { name: webUrl })
    expect(await card.innerText()).toContain('¥2')
    await card.click()
    const address = await page.locator('iframe[title=iframe]').getAttribute('src')
    await page.locator('iframe[title=iframe] + button').click()
    return new URL(address ?? '').searchParams
  }
  const own = await offer(`${main}/topic/newcomers`)
  expect({ uid: own.get('uid'), hasToken: Boolean(own.get('token')) }).toEqual({
    uid: String(lin),
    hasToken: true,
  })
  expect([...(await offer(`${main.replace('127.0.0.1', 'localhost')}/topic/newcomers`))]).toEqual(
    [],
  )
})

test('a picture of a chat becomes a sticker', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, SHOTS)
  const picture = button(page, '查看图片').first()
  await picture.hover()
  // Messages have menus once the user's rights are known.
  await page.getByRole('toolbar').getByRole('button', { name: '更多' }).waitFor()
  await picture.click({ button: 'right' })
  await page.getByRole('menuitem', { name: '添加为表情' }).click()
  await page.getByText('添加表情成功').waitFor()
  await button(page, '表情').click()
  await page.getByRole('tab', { name: '已添加的表情' }).click()
  const own = page.getByRole('dialog', { name: '表情' }).getByRole('button', { name: '发送表情' })
  await vi.waitFor(async () => expect(await own.count()).toBe(3))

  // The panel waits below its question.
  await button(page, '删除表情').last().click()
  await button(page, '确认').click()
  await vi.waitFor(async () => expect(await own.count()).toBe(2))
})

test('a shared video plays in its card', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, `${WALKS}/7200002`)
  await button(page, '播放视频').last().click()
  const video = page.frameLocator('#MessageList iframe').locator('video')
  await vi.waitFor(async () =>
    expect(await video.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0),
  )
})

test('whoever comes back is led to what he has missed, and to a lottery once', async ({
  app,
  platform,
  signIn,
}) => {
  const before = await signIn(lin)
  await enter(before, SIGN_IN_ROOM)
  await button(before, '正在抽奖').click()
  await isLedTo(before, '抽三套桌游卡套')
  await enter(before, MEETING)
  await bar(before).getByRole('button', { name: '关闭' }).click()
  const logs = join(app.dataFolder, 'BizLog')
  const countEnds = () =>
    readdirSync(logs).flatMap((name) => [
      ...readFileSync(join(logs, name), 'utf8').matchAll(/删除sdk/g),
    ]).length
  const ends = countEnds()
  await app.end()
  // The chat's engine doesn't end with the process but before it.
  expect(countEnds()).toBe(ends + 1)

  const { hashUid } = await platform.control.account(lin)
  const posts = Array.from({ length: 30 }, (_, place) => ({
    uid: ye,
    text: `错过${place + 1}。\n\n\n`,
    atUserList: place === 14 ? [hashUid] : [],
  }))
  await platform.control.postMessages(7100003, posts)

  await app.restart()
  const page = await app.window('mainWindow')
  // One more was new in this room before, unless it has been read by then.
  const missed = page.getByRole('button', { name: /^3[01]条新消息$/ })
  await bar(page).waitFor()
  const isOther = (await missed.innerText()).startsWith('31')
  await missed.click()
  await isLedTo(page, isOther ? '算我一个，我可能晚到十分钟。' : '错过1。')
  expect(await missed.count()).toBe(0)
  // On the way to one message nothing leads to another.
  const follow = async (name: string) => {
    await button(page, name).waitFor()
    await vi.waitFor(async () => {
      if (await button(page, name).count()) await button(page, name).click({ timeout: 1000 })
      expect(await button(page, name).count()).toBe(0)
    })
  }
  await follow('有人@我')
  await isLedTo(page, '错过15。')
  await follow('回到最新消息')

  await platform.control.postMessages(7100003, [{ uid: ye, text: '又一条' }])
  await rowWith(page, '又一条').waitFor()
  await enter(page, SIGN_IN_ROOM)
  await rowWith(page, '礼包在哪里领').waitFor()
  expect(await button(page, '正在抽奖').count()).toBe(0)
})

test('a form opens its page over the window, and goes when that is done', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, QUESTIONS)
  const form = page.getByRole('button', { name: '我发起了信息收集' })
  await form.last().waitFor()
  const states = async () =>
    (await form.allInnerTexts()).map((text) => /审核中|未通过|进行中|已结束/.exec(text)?.[0])
  expect(await states()).toEqual(['已结束', '未通过', '审核中', '进行中'])
  await form.last().click({ position: { x: 9, y: 9 } })
  const survey = page.frameLocator('iframe[src*="surveyId=304"]')
  await survey.getByText('信息收集').waitFor()
  // The rest of a double click, which meets what lies around the page.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  await survey.getByRole('button', { name: '完成' }).click()
  await page.locator('iframe[src*="surveyId"]').waitFor({ state: 'detached' })
})
