import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia, ye } from '../local/platform/seeds/people'
import type { TimServices } from '../src/im/tim-services'
import { agreeToLoss } from './harness/agree-to-loss'
import { go } from './harness/go'
import { test } from './harness/test'

declare const __im: TimServices

const HALL = '6100001/7100002'
const MEETING = '6100001/7100003'
const NOTICES = '6100001/7100001'
const CORNER = '6100001/7100015'
const REACTIONS = '/japi/channel/pc/reaction/new/declareEmoticon'
const ADD = `${REACTIONS}/opt/add`

async function enterRoom(page: Page, room = HALL) {
  await go(page, room)
  await page
    .locator(`#MessageList [data-id^="${room.split('/')[1]}"]`)
    .first()
    .waitFor()
}

const row = (page: Page, sequence: number) => page.locator(`#seq-${sequence}`)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const bar = (page: Page) => page.locator('[data-pinned]')
const panel = (page: Page) => page.getByRole('region', { name: '置顶消息' })

/** The entries of the menu that a right click opens. */
async function openMenu(page: Page, sequence: number): Promise<string[]> {
  await page.keyboard.press('Escape')
  await row(page, sequence).click({ button: 'right', position: { x: 600, y: 8 } })
  const entries = page.getByRole('menuitem')
  await entries.first().waitFor()
  return entries.allInnerTexts()
}

async function choose(page: Page, sequence: number, label: string) {
  await openMenu(page, sequence)
  await page.getByRole('menuitem', { name: label, exact: true }).click()
}

async function react(page: Page, sequence: number, name: string) {
  await choose(page, sequence, '表态')
  await page
    .getByRole('dialog', { name: '选择表态' })
    .locator(`[data-hint="${name}"]`)
    .last()
    .click()
}

async function write(page: Page, text: string): Promise<number> {
  await page.getByRole('textbox', { name: '消息' }).click()
  await page.keyboard.insertText(text)
  await page.keyboard.press('Enter')
  const sent = page.locator('#MessageList [id^="seq-"]:not(#seq-0)', { hasText: text }).last()
  return Number((await sent.getAttribute('id'))?.slice('seq-'.length))
}

test('a message offers what its reader may do with it', async ({ platform, signIn }) => {
  const page = await signIn(ye)
  await enterRoom(page)
  expect(await openMenu(page, 5)).toEqual(['表态', '回复', '撤回', '复制'])
  expect(await openMenu(page, 4)).toEqual(['表态', '回复', '复制', '举报'])
  await page.keyboard.press('Escape')
  await row(page, 4).hover()
  await page.getByRole('toolbar').getByRole('button', { name: '更多' }).click()
  expect(await page.getByRole('menuitem').allInnerTexts()).toEqual(['复制', '举报'])

  await platform.control.mute(ye)
  await page.getByRole('button', { name: '我知道了' }).click()
  expect(await openMenu(page, 4)).toEqual(['表态', '复制', '举报'])
  await platform.control.unmute(ye)
})

test('a message that makes no sense keeps nobody from reading and answering', async ({
  platform,
  signIn,
}) => {
  const messageReply = { seq: 1, msgType: 1, summary: 's', nickName: { a: 1 } }
  const card = { data: [{ bizType: 10005, data: { name: { toString: 1 }, headUrl: [] } }] }
  const customData = { messageReply, card }
  await platform.control.postMessages(7100003, [{ uid: xia, text: '你好', customData }])
  const page = await signIn(ye)
  await go(page, `${MEETING}?zvdg`)
  await page.reload()
  const greeting = page.locator('#MessageList [data-id]', { hasText: '你好' })
  await greeting.getByRole('button', { name: '邀你加入：Zerva频道' }).waitFor()
  const sequence = Number((await greeting.getAttribute('id'))?.slice('seq-'.length)) + 1

  // No client sends this, but a picture without its list can't be drawn.
  await page.evaluate((sequence) => {
    const payload = { imageInfoArray: 5 }
    const sent = {
      ID: `odd ${sequence}`,
      sequence,
      from: 'somebody',
      type: 'TIMImageElem',
      payload,
    }
    __im.getObservable('rnew', 7100003).next([sent as never])
  }, sequence)
  await row(page, sequence).getByText('[图片]').waitFor()
  expect(await openMenu(page, sequence)).toContain('回复')
  await greeting.waitFor()
})

test('a report has a reason', async ({ platform, signIn }) => {
  const page = await signIn(ye)
  await enterRoom(page)
  await choose(page, 4, '举报')
  await button(page, '确定').click()
  await page.getByText('请选择举报理由').waitFor()
  expect(await platform.control.reports()).toEqual([])
  await page.getByLabel('威胁辱骂').check()
  await page.getByLabel('广告骚扰').check()
  await button(page, '确定').click()
  await page.getByText('举报成功').waitFor()
  const report = { uid: ye, subChannelId: 7100002, sequence: 4, reasonType: 13, reason: '' }
  expect(await platform.control.reports()).toEqual([report])
})

test('a message that is taken back leaves every quote, and an old one stays', async ({
  meet,
  signIn,
}) => {
  const page = await signIn(ye)
  const reader = await meet(lin)
  await Promise.all([page, reader].map((each) => enterRoom(each)))
  const sequence = await write(page, '我先到了')
  await choose(page, sequence, '回复')
  const ownReply = await write(page, '在门口等')
  await choose(reader, sequence, '回复')
  const reply = await write(reader, '马上来')

  await choose(page, sequence, '撤回')
  await agreeToLoss(page)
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
  await button(page, '确认').click()
  await page.getByText('该条消息已超过1分钟，无法撤回').waitFor()
  await row(page, 5).getByText('哈哈哈放心了，周六见！').waitFor()
  // The answer mentions him, and he sees it.
  await vi.waitFor(async () => expect(await button(page, '有人@我').count()).toBe(0))
})

test('two who react in the same way at once count as two', async ({ meet, platform, signIn }) => {
  const page = await signIn(xia)
  const other = await meet(lin)
  await Promise.all([page, other].map((each) => enterRoom(each)))
  const fire = (each: Page) => row(each, 4).locator('[data-hint="火"]')
  const ownFire = (each: Page) => row(each, 4).locator('[data-hint="火"][aria-pressed=true]')
  const release = await platform.control.hold(ADD)
  const asked = other.waitForRequest((request) => request.url().includes(ADD))
  await react(other, 4, '火')
  await asked
  await react(page, 4, '火')
  await ownFire(page).getByText('1').waitFor()
  await release()
  for (const each of [page, other]) await ownFire(each).getByText('2').waitFor()

  await enterRoom(page, NOTICES)
  await enterRoom(page)
  await ownFire(page).getByText('2').click()
  for (const each of [page, other]) await fire(each).getByText('1').waitFor()

  await react(other, 4, '爱心')
  const heart = row(other, 4).locator('[data-hint="爱心"]')
  await heart.click()
  await heart.waitFor({ state: 'detached' })
  // The rest of a double click, which meets the button for another reaction.
  await other.mouse.down({ clickCount: 2 })
  await other.mouse.up({ clickCount: 2 })
  await other.waitForTimeout(300)
  expect(await other.getByRole('dialog', { name: '选择表态' }).count()).toBe(0)

  const own = row(other, 3).locator('[aria-pressed=true]')
  const names = () => own.evaluateAll((chips) => chips.map(({ dataset }) => dataset.hint))
  const [, ...others] = await names()
  const { x = 0, y = 0 } = (await own.first().boundingBox()) ?? {}
  const answer = other.waitForResponse((response) => response.url().includes(REACTIONS))
  await other.mouse.click(x + 9, y + 9)
  await answer
  await expect.poll(names).toEqual(others)
  // Further quick clicks, which meet the next reaction.
  for (const clickCount of [2, 3]) {
    await other.mouse.down({ clickCount })
    await other.mouse.up({ clickCount })
  }
  await own.last().click()
  await expect.poll(names).toEqual(others.slice(0, -1))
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
  expect(await row(page, 1).locator('[data-hint="火"]').count()).toBe(0)
  expect(await row(page, 3).innerText()).toBe(chips)

  // By keyboard the choices are next.
  await row(page, 2).getByRole('button', { name: '添加表态' }).press('Enter')
  await page.keyboard.press('Tab')
  await page.getByRole('dialog', { name: '选择表态' }).locator(':focus').waitFor()

  await choose(page, 2, '查看表态')
  await page.getByRole('tab', { name: '点赞' }).waitFor()
  await page.getByRole('dialog').getByText('林间小鹿').waitFor()
})

test('a pin reaches everybody, stays closed for who closes it, and can be taken back', async ({
  meet,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const other = await meet(xia)
  await Promise.all([page, other].map((each) => enterRoom(each)))
  await choose(page, 5, '置顶')
  await page.getByText('确定要设为置顶吗？').waitFor()
  await button(page, '确认').click()
  await page.getByText('发布置顶成功').waitFor()
  for (const each of [page, other]) {
    await bar(each).getByText('哈哈哈放心了，周六见！').waitFor()
    await vi.waitFor(async () => expect(await each.getByText('添加了一条置顶').count()).toBe(1))
  }
  expect(await openMenu(page, 5)).toContain('取消置顶')
  await page.keyboard.press('Escape')

  await bar(other).getByRole('button', { name: '关闭' }).click()
  await enterRoom(other, NOTICES)
  await bar(other).waitFor()
  await enterRoom(other)
  await button(other, '置顶消息').click()
  await panel(other).getByText('哈哈哈放心了，周六见！').waitFor()
  await button(other, '收起').click()
  expect(await bar(other).count()).toBe(0)

  await button(page, '置顶消息').click()
  const pin = panel(page).locator('[data-id]')
  const take = async (label: string) => {
    await pin.hover()
    await button(page, label).click()
    await button(page, '确认').click()
  }
  await take('取消置顶')
  await panel(page).getByText('历史置顶消息').waitFor()
  const refusal = '系统繁忙'
  await platform.control.failWithError('/japi/channel/ext/pc/chat/removeTopMsgLog', 500, refusal)
  await take('移除历史置顶')
  await page.getByText(refusal).waitFor()
  expect(await pin.count()).toBe(1)
  await take('移除历史置顶')
  await panel(page).getByText('暂无置顶消息').waitFor()
})

test('reactions and lotteries are up to date also after a lost answer', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const list = page.locator('#MessageList')
  await platform.control.failWithStatus(`${REACTIONS}/userSelectList`, 503)
  await enterRoom(page)
  await list.getByText('33').waitFor()
  await platform.control.failWithStatus('/japi/channel/pc/customMessage/batchInfo', 503)
  await enterRoom(page, CORNER)
  await button(page, '正在抽奖').click()
  await list.getByText('进行中').waitFor()
})
